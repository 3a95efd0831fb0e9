#include "editor/core/texts/translation.h"
#include "editor/ui/expression/variable_assign_widget.h"
#include "editor/ui/fields/control.h"
#include "editor/ui/support/guarded.h"

#include <QLabel>
#include <QLineEdit>
#include <QVBoxLayout>

namespace tarvik::editor {

// An expression that the block evaluates in its own way.
Control expression_control(const Parameter& parameter, ParameterWidgetContext& context)
{
    auto* input = new VariableDropDown;
    input->set_cloud_client(context.cloud_client);
    if (context.variables)
        input->set_variables(*context.variables);
    input->set_placeholder(text_hint(parameter, "placeholder"));
    return {.widget = input,
            .read = [=] { return input->text().toStdString(); },
            .write = [=](const Value& value) { input->set_text(QString::fromStdString(value.as_text())); }};
}

// A name for a result. Below it stands when a variable has that name already.
Control variable_name_control(const Parameter& parameter, ParameterWidgetContext& context)
{
    auto* widget = new QWidget;
    auto* line = new QLineEdit;
    auto* notice = new QLabel(T("VariableNoticeWidget", "A variable with this name already exists."));
    line->setPlaceholderText(text_hint(parameter, "placeholder"));
    notice->setStyleSheet("color: #d88a00; font-size: 11px;");
    notice->setWordWrap(true);
    notice->hide();
    auto* layout = new QVBoxLayout(widget);
    layout->setContentsMargins({});
    layout->setSpacing(2);
    layout->addWidget(line);
    layout->addWidget(notice);
    widget->setFocusProxy(line);
    if (context.variables)
        on(line, &QLineEdit::textChanged, notice,
           [notice, has = context.variables->attribute("__contains__")](const QString& text) {
               notice->setVisible(has.call({Value(text.trimmed().toStdString())}).truth());
           });
    return {.widget = widget,
            .read = [=] { return line->text().toStdString(); },
            .write = [=](const Value& value) { line->setText(QString::fromStdString(value.as_text())); }};
}

Control assignment_control(const Parameter&, ParameterWidgetContext& context)
{
    auto* input = new VariableAssignWidget;
    input->set_view_visibility(false);
    input->set_cloud_client(context.cloud_client);
    if (context.variables)
        input->update_auto_completer_variables(*context.variables);
    return {.widget = input,
            .read = [=] { return input->get_edit_value(); },
            .write = [=](const Value& value) { input->set_edit_value(value); },
            .is_large = true};
}

}
