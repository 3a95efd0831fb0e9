#pragma once

#include "ui_input_form.h"

#include "tarvik/record/value.h"

#include <QDialog>

#include <vector>

class QLineEdit;

namespace tarvik::editor {

// What a running scenario asks its user for. It is white in every theme, as paper forms are.
class InputFormDialog : public QDialog, public Ui_InputFormDialog
{
    Q_OBJECT

public:
    // The rows are the values of a map: a name, a text to begin with, if there is one, and a type. Throws
    // ValueError for others.
    explicit InputFormDialog(const Value& rows = ValueMap(), QWidget* parent = nullptr);

    // What is entered so far, by names: the text and its type.
    Value answers() const;

private:
    struct Row
    {
        std::string name, type;
        QLineEdit* value;
    };
    std::vector<Row> rows_;
};

}
