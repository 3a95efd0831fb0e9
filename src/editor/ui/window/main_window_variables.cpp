#include "editor/core/blocks/families.h"
#include "editor/core/texts/translation.h"
#include "editor/core/values/primitive.h"
#include "editor/ui/dialogs/report_preview_dialog.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/window/environment_toggle.h"
#include "editor/ui/window/main_window.h"

namespace tarvik::editor {

void MainWindow::connect_variables()
{
    variables_widget->set_model(&variable_model_);
    variables_widget->set_variables(variables_.mapping());
    on(variables_widget, &VariableWidget::clear_variables, &variables_, &ScenarioVariables::reset);
    on(variables_widget, &VariableWidget::set_variable_signal, &variables_,
       [this](const QString& path, const PyRef& value) { variables_.set(path.toStdString(), value); });
    on(&variables_, &ScenarioVariables::refused, variables_widget, &VariableWidget::set_status_error);
    on(variables_widget, &VariableWidget::clear_triggered, &variables_,
       [this](const QString& name) { variables_.remove(name.toStdString()); });
    on(variables_widget, &VariableWidget::loop_over_requested, this, &MainWindow::loop_over);
    on(&variables_, &ScenarioVariables::changed, this, &MainWindow::show_variables);
    on(&secrets_, &ProjectSecrets::changed, &variables_, [this] { variables_.set_secrets(secrets_.keys()); });
    variables_.set_test(!environment_toggle_widget_->is_prod());
    variables_.reset();
    on(environment_toggle_widget_, &EnvironmentToggleAction::env_toggled, &variables_,
       &ScenarioVariables::set_test);
    on(notification_list, &NotificationListWidget::clear_notification_signal, &variables_,
       &ScenarioVariables::clear_notifications);
    on(notification_list, &NotificationListWidget::preview_report_signal, this, &MainWindow::preview_report);
}

void MainWindow::preview_report()
{
    ReportPreviewDialog(variables_.mapping(), T("MainWindow", "Tarvik Editor Report"), this,
                        run_.last_failure())
        .exec();
}

// Opens a new block that does so.
void MainWindow::loop_over(const QString& path)
{
    on_action_event(CreateEventData{.action_class = &for_each_block(), .preconfigure = [path](Block& block) {
                                        block.set("iterable", wrap_value(path.toStdString()));
                                    }});
}

void MainWindow::show_variables()
{
    variable_model_.update_data();
    reading_notifications_.run([variables = variables_.mapping()] { return notifications_in(variables); },
                               [this](std::vector<Notification> found) {
                                   notification_list->update_notifications(std::move(found));
                               });
}

}
