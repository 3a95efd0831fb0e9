#include "editor/ui/fields/lost_parameters_widget.h"

#include "editor/core/values/lost_value.h"
#include "editor/ui/fields/field_label.h"

#include <QLineEdit>
#include <QVBoxLayout>

namespace tarvik::editor {

namespace {

QString description(const ParameterValue& value)
{
    try {
        return QString::fromStdString(is_lost(value) ? printed(value.value()) : value.text());
    } catch (const std::exception&) { // nothing was ever set
        return {};
    }
}

}

LostParametersWidget::LostParametersWidget(const Parameter& parameter, ParameterWidgetContext&, int level)
    : level_(level), layout_(new QVBoxLayout(this))
{
    layout_->setContentsMargins({});
    layout_->addWidget(new FieldLabel(parameter, level));
}

void LostParametersWidget::set_value(const ParameterValue& value)
{
    value_ = value;
    delete rows_;
    layout_->addWidget(rows_ = new QWidget);
    auto* rows = new QVBoxLayout(rows_);
    rows->setContentsMargins({});
    for (const auto& [name, kept] : value.fields()) {
        auto* line = new QLineEdit(description(kept));
        line->setReadOnly(true);
        auto* row = new QHBoxLayout;
        row->setSpacing(0);
        row->addWidget(new FieldLabel(QString::fromStdString(name), {}, level_ + 1));
        row->addWidget(line);
        rows->addLayout(row);
    }
}

}
