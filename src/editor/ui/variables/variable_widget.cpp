/*
 * Joins the variable tree, its buttons and the input line into one panel. Wishes from the tree and
 * values from the line are passed on as signals of this widget, a pasted variable by the same one
 * as a typed one. The completions of the line are refreshed when the model has been read and when
 * the line is shown.
 */
#include "editor/ui/variables/variable_widget.h"

#include "editor/core/resources/resource_paths.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/guarded.h"

#include <QEvent>

namespace tarvik::editor {

VariableWidget::VariableWidget(QWidget* parent) : QWidget(parent)
{
    setupUi(this);
    variable_assign_input->hide();
    variable_assign_input->set_view_visibility(true, false);
    on(clear_variables_button, &QAbstractButton::clicked, this, &VariableWidget::clear_variables);
    // Must be connected before refresh_line: slots run in the order of connection, and
    // refresh_line does nothing while the line is still hidden.
    on(show_prompt_button, &QAbstractButton::toggled, variable_assign_input, &QWidget::setVisible);
    on(show_prompt_button, &QAbstractButton::toggled, this, &VariableWidget::refresh_line);
    on(variable_assign_input, &VariableAssignWidget::set_variable_signal, this,
       &VariableWidget::set_variable_signal);
    on(copy_all_variables_button, &QAbstractButton::clicked, variable_list_view,
       &VariableTreeView::copy_all_variables);
    on(variable_list_view, &VariableTreeView::clear_triggered, this, &VariableWidget::clear_triggered);
    on(variable_list_view, &VariableTreeView::loop_over_requested, this,
       &VariableWidget::loop_over_requested);
    on(variable_list_view, &VariableTreeView::paste_variables_requested, this,
       &VariableWidget::set_variable_signal);
    apply_themed_icons({{copy_all_variables_button, Rc_IconsPaths::COPY},
                        {show_prompt_button, Rc_IconsPaths::COMMAND_PROMPT},
                        {clear_variables_button, Rc_IconsPaths::RUBBER}});
}

void VariableWidget::set_model(VariableModel* model)
{
    variable_list_view->setModel(model);
    on(model, &VariableModel::updated, this, &VariableWidget::refresh_line);
}

// The tree itself stays enabled, so it can still be scrolled, selected and copied from; the same
// goes for the button that copies all.
void VariableWidget::set_read_only(bool is_read_only)
{
    variable_list_view->set_read_only(is_read_only);
    for (QWidget* part :
         std::initializer_list<QWidget*>{clear_variables_button, show_prompt_button, variable_assign_input})
        part->setEnabled(!is_read_only);
}

// Only stores them; the completions follow at the next refresh_line.
void VariableWidget::set_variables(const PyRef& variables)
{
    variables_ = variables;
}

// Skipped while the line is hidden, as showing it refreshes it anyway, and until set_variables has
// been called.
void VariableWidget::refresh_line()
{
    if (variables_ && variable_assign_input->isVisible())
        variable_assign_input->update_auto_completer_variables(*variables_);
}

void VariableWidget::set_status_error(const QString& text)
{
    show_prompt_button->setChecked(true); // a pasted variable fails here too
    variable_assign_input->set_status_error(text);
}

void VariableWidget::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange)
        retranslateUi(this);
    QWidget::changeEvent(event);
}

}

#include "moc_variable_widget.cpp"
