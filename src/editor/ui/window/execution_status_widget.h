#pragma once

#include "ui_execution_status_widget.h"

#include <QWidget>

// The strip below the window: how the run stands, and which project is open.
class ExecutionStatusWidget : public QWidget, public Ui_ExecutionStatusWidget
{
    Q_OBJECT

public:
    explicit ExecutionStatusWidget(QWidget* parent = nullptr) : QWidget(parent) { setupUi(this); }
};
