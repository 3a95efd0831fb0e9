#include "editor/core/log/editor_log.h"
#include "editor/core/project/scenario_files.h"
#include "editor/core/settings/run_settings.h"
#include "editor/core/texts/names.h"
#include "editor/ui/dialogs/input_form_dialog.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/support/other_program.h"
#include "editor/ui/window/environment_toggle.h"
#include "editor/ui/window/main_window.h"
#include "tarvik/run/global_context.h"

#include <QTimer>

namespace tarvik::editor {

using namespace std::chrono_literals;

namespace {

Logger& logger()
{
    return get_editor_logger("main");
}

}

// The whole scenario, with variables as they are at its start.
bool MainWindow::run_scenario(bool is_scheduled)
{
    const BlockPtr& root = project().scenario.root;
    if (executor_ || !session_.service()) {
        logger().warning(executor_ ? "Action execution in progress" : "Tarvik service is not initialized");
        return false;
    }
    if (root->children().empty()) {
        logger().info("Scenario is empty, skipping execution");
        return false;
    }
    update_default_variables(true);
    clear_notifications();
    on_action_event_execute({.action = {root}, .is_root = true, .is_scheduled = is_scheduled});
    return true;
}

void MainWindow::on_action_event_execute(const ExecuteEventData& event)
{
    if (!session_.service() || event.action.empty())
        return logger().warning(event.action.empty() ? "Invalid action list"
                                                     : "Tarvik service is not initialized");
    leave_keys_to_robot();
    reload_imported();
    const GeneralConfig& general = config_.data().general;
    const Path own_files = prepare_scenario_temp_dir(temporary_directory_.path().toStdString(),
                                                     slugify(project().name), event.is_root);
    files_widget->set_temp_dir(own_files);
    RunOptions options{.is_prod = environment_toggle_widget_->is_prod(),
                       .settings = run_settings(project().scenario.settings, general,
                                                default_scenario_or_system_locale(), event.is_scheduled),
                       .temporary_folder = own_files.string(),
                       .log_folder = GlobalContext::instance()->script_run_log_folder().string()};
    if (event.force)
        for (const BlockPtr& block : event.action)
            options.forced_ids.insert(block->unique_id());

    logger().info("Starting action execution - check tarvik logs for more details");
    run_storage_.reset(); // of a run that could not start
    if (event.is_root)
        begin_run_log(event.is_scheduled);
    auto executor = std::make_unique<ActionExecutor>(
        event.action, session_.service(), variable_data_.mapping(), std::move(options),
        general.wait_after_timeout, run_storage_ ? run_storage_->storage.log_data : nullptr);
    take_metrics(); // that of teaching the robot is none of the run
    on(executor.get(), &ActionExecutor::action_finished, execution_status_widget,
       &ExecutionStatusWidget::update_actions_count);
    on(executor.get(), &ActionExecutor::interaction_requested, this,
       &MainWindow::execution_request_interaction);
    on(executor.get(), &ActionExecutor::error, this, [this](const QString& summary, const QString& detail) {
        run_failure_ = {summary, detail};
    });
    on(executor.get(), &ActionExecutor::finished, this, &MainWindow::execution_handle_finished);

    command_tree_view_model_->clear_all_execution();
    clear_detection();
    executor->start();
    executor_ = std::move(executor);
    is_released_ = false;
    ends_session_ = scheduler_task_ != nullptr;
    commands_widget->set_state_started();
    execution_status_widget->set_run_status(ScenarioRunStatus::RUNNING);
    update_controls();
}

// One on this desktop types into the active window. That is looked at twice, as the window manager may only
// then give the editor the keys of a dialog that has just closed.
void MainWindow::leave_keys_to_robot()
{
    if (!session_.service() || session_.service()->robot_type() != RobotType::DESKTOP)
        return;
    activate_other_program();
    QTimer::singleShot(100ms, this, [this] {
        if (isActiveWindow()) // and no form or failure that the run shows by now
            activate_other_program();
    });
}

// The present block goes on to its end.
void MainWindow::stop_execution()
{
    if (!executor_)
        return;
    logger().info("Stopping action execution");
    executor_->stop();
    if (run_storage_)
        run_storage_->storage.properties.status = ScenarioEndStatus::CANCELLED;
    execution_status_widget->set_run_status(ScenarioRunStatus::SKIPPED);
}

void MainWindow::stop_execution_forced()
{
    if (!executor_)
        return;
    logger().warning("Forced stopping action execution");
    executor_->stop(true);
    if (run_storage_)
        run_storage_->storage.properties.status = ScenarioEndStatus::FORCE_CANCELLED;
    is_released_ = true;
    execution_status_widget->set_run_status(ScenarioRunStatus::SKIPPED);
    update_controls();
}

// The run waits for the answer. When it ends before, so does the form.
void MainWindow::execution_request_interaction(int request, const QString& what, const Value& values)
{
    if (!executor_)
        return;
    if (what != "input_form")
        return executor_->refuse(request, "Unsupported interaction type: " + what.toStdString());
    auto* form = new InputFormDialog(values, this);
    form->setAttribute(Qt::WA_DeleteOnClose);
    on(executor_.get(), &ActionExecutor::finished, form, &QDialog::close);
    on(form, &QDialog::finished, executor_.get(), [this, executor = executor_.get(), form, request] {
        leave_keys_to_robot();
        executor->answer(request, form->answers());
    });
    form->show(); // beside the window, in which the run can be stopped
}

void MainWindow::execution_handle_finished()
{
    logger().info("Action execution finished");
    executor_.release()->deleteLater(); // it is telling us this
    commands_widget->set_state_finished();
    execution_status_widget->set_run_status(run_failure_ ? ScenarioRunStatus::FAILED
                                                         : ScenarioRunStatus::COMPLETED);
    save_run_log();
    update_controls();
    if (is_closing_)
        return end_when_idle();
    const bool was_scheduled =
        end_scheduled_run(run_failure_ ? ScenarioRunStatus::FAILED : ScenarioRunStatus::COMPLETED);
    if (auto failure = std::exchange(run_failure_, {})) {
        logger().error("Exception occurred: " + failure->second.toStdString());
        if (!was_scheduled) {
            commands_widget->treeView->reveal_failure();
            show_failure(failure->first, failure->second);
        }
    }
    if (ends_session_)
        session_.close();
}

}
