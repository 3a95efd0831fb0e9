#include "editor/ui/expression/variable_assign_widget.h"

#include "editor/core/texts/translation.h"
#include "editor/core/values/data.h"
#include "editor/ui/support/guarded.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QPushButton>

using namespace tarvik;
using namespace tarvik::editor;

VariableAssignWidget::VariableAssignWidget(QWidget* parent) : QWidget(parent)
{
    auto* layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(name_ = new VariableDropDown(this, false), 1);
    layout->addWidget(new QLabel("=", this));
    layout->addWidget(expression_ = new VariableDropDown(this), 2);
    layout->addWidget(confirm_ = new QPushButton(T("VariableAssignWidget", "Confirm"), this));
    confirm_->setEnabled(false);
    name_->set_status_enabled(false);
    name_->set_placeholder(T("VariableAssignWidget", "Variable Name"));
    on(expression_, &VariableDropDown::update_variables, this, &VariableAssignWidget::update_variables);
}

Value VariableAssignWidget::get_edit_value() const
{
    ValueMap assignment =
        values::new_assignment(name_->raw_text().toStdString(), expression_->text().toStdString());
    assignment["prompts"] = ValueList{expression_->get_llm_prompt().toStdString()};
    return assignment;
}

void VariableAssignWidget::set_edit_value(const Value& assignment)
{
    name_->set_raw_text(QString::fromStdString(assignment["name"].as_text()));
    expression_->set_text(QString::fromStdString(assignment["expression"].as_text()));
    const ValueList& prompts = assignment["prompts"].as_list();
    expression_->set_llm_prompt(prompts.empty() ? QString()
                                                : QString::fromStdString(prompts.front().as_text()));
}

void VariableAssignWidget::set_cloud_client(std::shared_ptr<CloudClient> client)
{
    expression_->set_cloud_client(std::move(client));
}

void VariableAssignWidget::set_view_visibility(bool show_confirm_button, bool llm_button)
{
    confirm_->setVisible(show_confirm_button);
    if (!llm_button)
        expression_->set_llm_view_visibility(false);
}

void VariableAssignWidget::update_auto_completer_variables(const PyRef& variables)
{
    expression_->set_variables(variables);
}

void VariableAssignWidget::trigger_auto_completer_update()
{
    Q_EMIT update_variables();
}

void VariableAssignWidget::set_status_error(const QString& text)
{
    expression_->set_status_text(text, StatusLabelStyleState::ERROR);
    expression_->set_status_visibility(true);
}

#include "moc_variable_assign_widget.cpp"
