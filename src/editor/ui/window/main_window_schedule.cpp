#include "editor/core/log/editor_log.h"
#include "editor/core/session/profile_store.h"
#include "editor/core/settings/storage.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/dialogs/exception_dialog.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/window/main_window.h"

namespace tarvik::editor {

namespace {

Logger& logger()
{
    return get_editor_logger("main");
}

struct PreparedRun
{
    Project project;
    RunProfile profile;
};

PreparedRun prepare(const std::filesystem::path& file, const ProfileStore& profiles)
{
    Project project = Project::from_file(file);
    const auto& schedule = project.scenario.schedule;
    if (!schedule)
        throw ValueError("Schedule settings are not set for project_path=" + file.string());
    if (!schedule->run_profile)
        throw ValueError("Run profile is not set for project_path=" + file.string());
    const auto profile = profiles.find(*schedule->run_profile);
    if (!profile)
        throw ValueError("Run profile profile_name='" + *schedule->run_profile + "' does not exist");
    return {std::move(project), profiles.load(*profile)};
}

}

void MainWindow::switch_schedule_mode(bool is_on)
{
    is_on = is_on && may_run_by_itself();
    action_schedule_enable_toggle->setChecked(is_on);
    if (SchedulerTask* former = std::exchange(scheduler_task_, nullptr))
        former->deleteLater();
    scheduled_runs_model_.set_scenarios({});
    execution_status_widget->set_run_status(ScenarioRunStatus::PENDING);
    logger().info(is_on ? "Switching to SCHEDULED execution mode" : "Switching to MANUAL execution mode");
    if (!is_on)
        return;
    const std::vector<std::string>& projects = config_.data().recent_files;
    scheduler_task_ = new SchedulerTask({projects.begin(), projects.end()});
    scheduler_task_->setParent(this);
    on(scheduler_task_, &SchedulerTask::runs_changed, this, [this] {
        if (scheduler_task_)
            scheduled_runs_model_.set_scenarios(scheduler_task_->runs());
    });
    on(scheduler_task_, &SchedulerTask::progress, this, [this](const QString& file, const QString& id) {
        start_scheduled_run(file.toStdString(), id.toStdString());
    });
    scheduler_task_->start();
    left_tabs_upper->setCurrentWidget(all_runs_tab);
}

bool MainWindow::may_run_by_itself()
{
    const auto refuse = [this](const QString& title, const QString& text) {
        tell(this, title, text, QMessageBox::Information);
        return false;
    };
    if (executor_)
        return refuse(T("MainWindow", "Stop execution"),
                      T("MainWindow", "Please stop the execution to enable schedule mode"));
    if (project().unsaved_changes)
        return refuse(T("MainWindow", "Save changes"),
                      T("MainWindow", "Your project has unsaved changes. Please save them before enabling "
                                      "schedule mode."));
    return close_robot_session_ask();
}

// Another project may take the place of the open one: nothing would be lost, and no open dialog would give
// its answer to the wrong one. The message of a failure asks for nothing.
bool MainWindow::is_left_alone() const
{
    const auto asks = [](const QWidget* dialog) {
        return dialog && dialog->isVisible() && !qobject_cast<const ExceptionDialog*>(dialog);
    };
    return !executor_ && !wizard_ && !reading_project_.is_running() && !project().unsaved_changes &&
           !asks(QApplication::activeModalWidget()) && !QApplication::activePopupWidget() &&
           std::ranges::none_of(findChildren<QDialog*>(), asks);
}

// A run that does not start here is offered again. One that never could is skipped.
void MainWindow::start_scheduled_run(const Path& file, const std::string& id)
{
    if (!is_left_alone() || session_.state() != RobotSession::State::CLOSED)
        return logger().info("A scheduled run waits for its turn: " + file.string());
    for (ExceptionDialog* message : findChildren<ExceptionDialog*>())
        message->close(); // it is in the log, and would hide a part of the desktop from the robot
    reading_project_.run(
        [file, profiles = ProfileStore(storage().profiles, credentials_)] { return prepare(file, profiles); },
        [this, file, id, scheduler = QPointer(scheduler_task_)](PreparedRun run) {
            if (scheduler != scheduler_task_) // switched off meanwhile
                return update_controls();
            project_manager_.open(std::move(run.project));
            scheduled_run_ = {id, file};
            session_.open(std::move(run.profile));
        },
        [this, id, scheduler = QPointer(scheduler_task_)](std::exception_ptr failure) {
            update_controls();
            log_failure("A scheduled run is skipped", failure);
            if (scheduler && scheduler == scheduler_task_)
                scheduler->notify_run_skipped(id);
        });
    update_controls();
}

// As soon as its robot and its secrets are there, unless the user has begun something meanwhile.
void MainWindow::run_scheduled_when_ready()
{
    if (!scheduled_run_ || session_.state() != RobotSession::State::OPEN || loading_vault_.is_running())
        return;
    const ScheduledRun run = *std::exchange(scheduled_run_, {});
    if (!scheduler_task_ || !is_left_alone() || project().file != run.project_file)
        return session_.close();
    scheduler_task_->notify_run_running(run.id);
    logger().info("The scheduled run of " + project().name + " begins");
    if (run_scenario(true))
        return;
    end_scheduled_run(ScenarioRunStatus::COMPLETED);
    session_.close();
}

bool MainWindow::end_scheduled_run(ScenarioRunStatus status)
{
    if (!scheduler_task_ || !scheduler_task_->is_scenario_running())
        return false;
    scheduler_task_->notify_run_finished(status);
    logger().info("The scheduled run of " + project().name + " has " +
                  (status == ScenarioRunStatus::FAILED ? "failed" : "succeeded"));
    return true;
}

}
