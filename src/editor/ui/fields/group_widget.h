#pragma once

#include "editor/ui/fields/parameter_form.h"

namespace tarvik::editor {

// Edits a value that has fields of its own, by a form with them.
class GroupWidget final : public IValueWidget
{
public:
    // The label of the parameter stands above the form; without one, there is only the form.
    GroupWidget(const Parameter& parameter, ParameterWidgetContext& context, int level);

    void set_value(const ParameterValue& value) override;
    ParameterValue get_value() const override;
    bool has_label() const override { return true; }

private:
    ParameterForm* form_;
    ParameterValue value_; // with more than the form shows
};

}
