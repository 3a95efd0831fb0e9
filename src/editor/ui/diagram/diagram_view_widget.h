#pragma once

#include <QWidget>

// The scenario's blocks as a diagram.
class DiagramViewWidget : public QWidget
{
    Q_OBJECT

public:
    explicit DiagramViewWidget(QWidget* parent = nullptr) : QWidget(parent) {}
};
