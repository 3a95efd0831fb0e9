#include "editor/ui/variables/variable_widget.h"

#include "editor/core/resources/resource_paths.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/guarded.h"

using namespace tarvik::editor;

VariableWidget::VariableWidget(QWidget* parent) : QWidget(parent)
{
    setupUi(this);
    variable_list_view->setHeaderHidden(true);
    variable_assign_input->hide();
    variable_assign_input->set_view_visibility(true, false);
    on(clear_variables_button, &QAbstractButton::clicked, this, &VariableWidget::clear_variables);
    on(show_prompt_button, &QAbstractButton::toggled, variable_assign_input, &QWidget::setVisible);
    on(variable_assign_input, &VariableAssignWidget::set_variable_signal, this,
       &VariableWidget::set_variable_signal);
    apply_themed_icons({{copy_all_variables_button, Rc_IconsPaths::COPY},
                        {show_prompt_button, Rc_IconsPaths::COMMAND_PROMPT},
                        {clear_variables_button, Rc_IconsPaths::RUBBER}});
}

void VariableWidget::set_model(VariableModel* model)
{
    variable_list_view->setModel(model);
}

void VariableWidget::set_read_only(bool is_read_only)
{
    for (QWidget* part :
         std::initializer_list<QWidget*>{clear_variables_button, show_prompt_button, variable_assign_input})
        part->setEnabled(!is_read_only);
}

#include "moc_variable_widget.cpp"
