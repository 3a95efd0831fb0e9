#pragma once

#include "editor/core/values/parameter_value.h"
#include "editor/ui/fields/parameter_widget_context.h"

#include <QWidget>

#include <functional>

class QLineEdit;

namespace tarvik::editor {

class VariableDropDown;

// What a field shows a plain value in: a line for texts, a switch... Made by the table in control_table.cpp,
// which has one for each kind of value.
struct Control
{
    QWidget* widget = nullptr;
    std::function<Value()> read = {};             // null: nothing
    std::function<void(const Value&)> write = {}; // throws ValueError, with what the user should know
    bool shows_nothing = false;                   // null is written too, and needs no switch of its own
    bool is_large = false;                        // it stands below its label, as wide as the page
};

// The parameter tells with its hints what the control shall be like. Throws RuntimeError "Unknown type ...".
Control make_control(const Parameter& parameter, ParameterWidgetContext& context);

// The makers, by what they make.
using MakeControl = Control(const Parameter& parameter, ParameterWidgetContext& context);
MakeControl text_control, text_area_control, label_control, code_control, path_control, url_control;
MakeControl number_control, decimal_control, switch_control, wait_control;
MakeControl run_state_control, choice_control, flags_control, driver_control, encoding_control,
    loop_type_control, transfer_type_control, delimiter_control;
MakeControl key_control, modifiers_control;
MakeControl expression_control, condition_control, variable_control, variable_name_control,
    assignment_control, prompt_control;
MakeControl image_control, mail_account_control;
MakeControl text_table_control, search_table_control;

VariableDropDown* make_expression_input(const ParameterWidgetContext& context);
QLineEdit* make_variable_name_input();

const Value& hint(const Parameter& parameter, std::string_view name); // null without it
QString placeholder(const Parameter& parameter);

}
