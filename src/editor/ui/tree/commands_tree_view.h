#pragma once

#include <QTreeView>

// The scenario's blocks as a tree.
class CommandsTreeView : public QTreeView
{
    Q_OBJECT

public:
    explicit CommandsTreeView(QWidget* parent = nullptr) : QTreeView(parent) {}
};
