#include "editor/ui/fields/group_widget.h"

#include "editor/ui/fields/folding_section.h"

#include <QVBoxLayout>

namespace tarvik::editor {

GroupWidget::GroupWidget(const Parameter& parameter, ParameterWidgetContext& context, int level)
    : form_(new ParameterForm(parameter.type->fields(), context, level + 1)), value_(*parameter.type)
{
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    if (parameter.label.empty())
        layout->addWidget(form_);
    else {
        auto* section = new FoldingSection(parameter, level, nullptr);
        section->set_body(form_);
        layout->addWidget(section);
    }
    form_->set_values(value_.fields());
}

void GroupWidget::set_value(const ParameterValue& value)
{
    value_ = value;
    form_->set_values(value.fields());
}

ParameterValue GroupWidget::get_value() const
{
    ParameterValue value = value_;
    value.fields() = form_->get_values(value.fields());
    return value;
}

}
