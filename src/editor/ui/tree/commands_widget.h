#pragma once

#include "ui_commands_widget.h"

#include <QWidget>

// The scenario's blocks below the buttons that add and run them.
class CommandsWidget : public QWidget, public Ui_CommandsWidget
{
    Q_OBJECT

public:
    explicit CommandsWidget(QWidget* parent = nullptr) : QWidget(parent) { setupUi(this); }
};
