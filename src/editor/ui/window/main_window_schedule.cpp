#include "editor/core/texts/translation.h"
#include "editor/ui/dialogs/exception_dialog.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/window/main_window.h"

namespace tarvik::editor {

void MainWindow::connect_auto_mode()
{
    on(&auto_mode_, &AutoMode::changed, this, [this] {
        scheduled_runs_model_.set_scenarios(auto_mode_.runs());
        update_controls();
    });
    on(&auto_mode_, &AutoMode::takes_over, this, [this] {
        for (ExceptionDialog* message : findChildren<ExceptionDialog*>())
            message->close(); // it is in the log, and would hide a part of the desktop from the robot
    });
}

void MainWindow::switch_schedule_mode(bool is_on)
{
    is_on = is_on && may_run_by_itself();
    action_schedule_enable_toggle->setChecked(is_on);
    auto_mode_.stop();
    execution_status_widget->set_run_status(ScenarioRunStatus::PENDING);
    if (!is_on)
        return;
    auto_mode_.start(config_.data().recent_files);
    left_tabs_upper->setCurrentWidget(all_runs_tab);
}

bool MainWindow::may_run_by_itself()
{
    const auto refuse = [this](const QString& title, const QString& text) {
        tell(this, title, text, QMessageBox::Information);
        return false;
    };
    if (run_.is_running())
        return refuse(T("MainWindow", "Stop execution"),
                      T("MainWindow", "Please stop the execution to enable schedule mode"));
    if (project().unsaved_changes)
        return refuse(T("MainWindow", "Save changes"),
                      T("MainWindow", "Your project has unsaved changes. Please save them before enabling "
                                      "schedule mode."));
    return close_robot_session_ask(
        T("MainWindow", "In Auto Mode each scenario gets a robot of its own, so this one is disconnected "
                        "first. Do you want to continue?"));
}

// No open dialog would give its answer to another project. The message of a failure asks for nothing.
bool MainWindow::is_left_alone() const
{
    const auto asks = [](const QWidget* dialog) {
        return dialog && dialog->isVisible() && !qobject_cast<const ExceptionDialog*>(dialog);
    };
    return !wizard_ && !reading_project_.is_running() && !asks(QApplication::activeModalWidget()) &&
           !QApplication::activePopupWidget() && std::ranges::none_of(findChildren<QDialog*>(), asks);
}

}
