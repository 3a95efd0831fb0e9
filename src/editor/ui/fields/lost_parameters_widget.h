#pragma once

#include "editor/ui/fields/parameter_widget_context.h"
#include "editor/ui/fields/value_widget.h"

class QVBoxLayout;

namespace tarvik::editor {

// Shows what another version of the editor had set on a block that this one does not know. All of it stays as
// it is.
class LostParametersWidget final : public IValueWidget
{
public:
    LostParametersWidget(const Parameter& parameter, ParameterWidgetContext& context, int level);

    void set_value(const ParameterValue& value) override;
    ParameterValue get_value() const override { return value_; }
    bool has_label() const override { return true; }

private:
    const int level_;
    QVBoxLayout* layout_;
    QWidget* rows_ = nullptr;
    ParameterValue value_;
};

}
