#pragma once

#include "editor/ui/fields/control.h"
#include "editor/ui/fields/value_widget.h"

class QLabel;
class QToolButton;

namespace tarvik::editor {

class VariableDropDown;

// The field of a value that is one thing: a text, a number, a picture... With VAR it holds an expression over
// the variables instead, with NIL nothing.
class FieldWidget final : public IValueWidget
{
public:
    FieldWidget(const Parameter& parameter, ParameterWidgetContext& context, int level);

    void set_value(const ParameterValue& value) override;
    ParameterValue get_value() const override;
    bool has_label() const override { return control_.is_large; }

private:
    bool offers_nothing() const { return parameter_.optional && !control_.shows_nothing; }
    void lay_out(int level);
    void show_part(); // the control or the expression
    void take_text_over();
    void note_variable(); // that is typed where only a text is taken
    VariableDropDown& expression();

    void show_expression(const ParameterValue& value);
    void show_content(const ParameterValue& value);

    Value state() const; // all that the user can change
    bool hides_given_text() const;
    ParameterValue typed(Value content) const;

    const Parameter parameter_;
    ParameterWidgetContext& context_;
    const Control control_;
    QToolButton *variable_toggle_, *nil_toggle_;
    VariableDropDown* expression_ = nullptr; // made when it is first needed
    QLabel* note_;                           // below the field

    std::optional<ParameterValue> given_;
    Value state_when_given_;
};

}
