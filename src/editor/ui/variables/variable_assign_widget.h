#pragma once

#include <QWidget>

// A line that gives a variable its value.
class VariableAssignWidget : public QWidget
{
    Q_OBJECT

public:
    explicit VariableAssignWidget(QWidget* parent = nullptr) : QWidget(parent) {}
};
