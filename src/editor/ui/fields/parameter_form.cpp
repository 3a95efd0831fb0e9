#include "editor/ui/fields/parameter_form.h"

#include "editor/core/texts/translation.h"
#include "editor/ui/fields/field_label.h"
#include "editor/ui/fields/make_value_widget.h"
#include "editor/ui/support/guarded.h"

#include <QLabel>

namespace tarvik::editor {

namespace {

QWidget* with_label(QWidget* label, IValueWidget* field)
{
    auto* row = new QWidget;
    auto* layout = new QHBoxLayout(row);
    layout->setContentsMargins({});
    layout->setSpacing(label->sizePolicy().horizontalPolicy() == QSizePolicy::Fixed ? 0 : 8);
    layout->addWidget(label, 0, Qt::AlignTop);
    layout->addWidget(field, 1);
    return row;
}

}

ParameterForm::ParameterForm(const ParameterTable& parameters, ParameterWidgetContext& context, int level,
                             QBoxLayout::Direction direction)
{
    auto* layout = new QBoxLayout(direction, this);
    layout->setContentsMargins({});
    const bool is_line = direction == QBoxLayout::LeftToRight;
    layout->setSpacing(is_line ? 24 : 8);
    // A field may decide about the rows around it as soon as it is made.
    on(&context, &ParameterWidgetContext::group_changed, this,
       [this](const std::string& group, bool is_visible) {
           for (const Row& row : rows_)
               if (row.group == group)
                   row.whole->setVisible(is_visible);
       });
    for (const Parameter& parameter : parameters) {
        IValueWidget* field = make_value_widget(parameter, context, level);
        field->setObjectName(QString::fromStdString(parameter.name));
        QWidget* whole = field;
        if (is_line) {
            auto* label = new QLabel(T("field_name", parameter.label.c_str()));
            label->setMinimumHeight(field_height());
            whole = with_label(label, field);
        } else if (!field->has_label())
            whole = with_label(new FieldLabel(parameter, level), field);
        layout->addWidget(whole, grows(*field) ? 1 : 0);
        if (grows(*field))
            setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Expanding);
        whole->setVisible(context.get_group_visible(parameter.group));
        rows_.push_back({parameter.name, parameter.group, whole, field});
    }
}

void ParameterForm::set_values(const ParameterValues& values)
{
    for (const Row& row : rows_)
        if (const ParameterValue* value = values.find(row.name); value && value->is_set())
            row.field->set_value(*value);
}

ParameterValues ParameterForm::get_values(ParameterValues values) const
{
    for (const Row& row : rows_)
        values.set(row.name, row.field->get_value());
    return values;
}

void ParameterForm::focus_first()
{
    const auto first = std::ranges::find_if(
        rows_, [](const Row& row) { return !row.whole->isHidden() && row.field->isEnabled(); });
    if (first != rows_.end())
        first->field->setFocus(Qt::TabFocusReason); // what stands there is replaced by typing
}

IValueWidget* ParameterForm::field(std::string_view name) const
{
    auto found = std::ranges::find(rows_, name, &Row::name);
    return found == rows_.end() ? nullptr : found->field;
}

}
