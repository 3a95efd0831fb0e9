#pragma once

#include "ui_variables_widget.h"

#include <QWidget>

// The variables of a run, with a line that sets one.
class VariableWidget : public QWidget, public Ui_VariableWidget
{
    Q_OBJECT

public:
    explicit VariableWidget(QWidget* parent = nullptr) : QWidget(parent) { setupUi(this); }
};
