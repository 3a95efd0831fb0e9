#pragma once

#include <QTreeView>

// The variables of a run with their values.
class VariableTreeView : public QTreeView
{
    Q_OBJECT

public:
    explicit VariableTreeView(QWidget* parent = nullptr) : QTreeView(parent) {}
};
