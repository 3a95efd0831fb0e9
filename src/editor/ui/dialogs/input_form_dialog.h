#pragma once

#include "ui_input_form.h"

#include <QDialog>

// What a running scenario asks its user for. It is white in every theme, as paper forms are.
class InputFormDialog : public QDialog, public Ui_InputFormDialog
{
    Q_OBJECT

public:
    explicit InputFormDialog(QWidget* parent = nullptr);
};
