#pragma once

#include "editor/ui/fields/control.h"
#include "editor/ui/fields/value_widget.h"

class QLabel;
class QToolButton;
class VariableDropDown;

// The field of a value that is one thing: a text, a number, a picture... With VAR it holds an expression over
// the variables instead, with NIL nothing.
class FieldWidget final : public IValueWidget
{
public:
    FieldWidget(const tarvik::editor::Parameter& parameter, tarvik::editor::ParameterWidgetContext& context,
                int level);

    void set_value(const tarvik::editor::ParameterValue& value) override;
    tarvik::editor::ParameterValue get_value() const override;
    bool has_label() const override { return control_.is_large; }

private:
    bool offers_nothing() const { return parameter_.optional && !control_.shows_nothing; }
    void lay_out(int level);
    void show_part(); // the control or the expression
    VariableDropDown& expression();

    void show_expression(const tarvik::editor::ParameterValue& value);
    void show_content(const tarvik::editor::ParameterValue& value);

    tarvik::Value state() const; // all that the user can change
    bool hides_given_text() const;
    tarvik::editor::ParameterValue typed(tarvik::Value content) const;

    const tarvik::editor::Parameter parameter_;
    tarvik::editor::ParameterWidgetContext& context_;
    const tarvik::editor::Control control_;
    QToolButton *variable_toggle_, *nil_toggle_;
    VariableDropDown* expression_ = nullptr; // made when it is first needed
    QLabel* refusal_;                        // why the stored value can't be shown

    std::optional<tarvik::editor::ParameterValue> given_;
    tarvik::Value state_when_given_;
};
