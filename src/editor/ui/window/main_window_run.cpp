#include "editor/core/log/editor_log.h"
#include "editor/core/project/scenario_files.h"
#include "editor/core/settings/run_settings.h"
#include "editor/core/texts/names.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/dialogs/exception_dialog.h"
#include "editor/ui/dialogs/input_form_dialog.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/window/environment_toggle.h"
#include "editor/ui/window/main_window.h"
#include "tarvik/base/date_time.h"
#include "tarvik/run/global_context.h"

namespace tarvik::editor {

namespace {

Logger& logger()
{
    return get_editor_logger("main");
}

}

void MainWindow::connect_run()
{
    on(&run_, &RunSession::started, this, [this] {
        commands_widget->set_state_started();
        execution_status_widget->set_run_status(ScenarioRunStatus::RUNNING);
        update_controls();
    });
    on(&run_, &RunSession::stopped, this, [this] {
        execution_status_widget->set_run_status(ScenarioRunStatus::STOPPING);
        update_controls();
    });
    on(&run_, &RunSession::form_requested, this, &MainWindow::show_form);
    on(&run_, &RunSession::secrets_requested, this, &MainWindow::ask_for_secrets_of_run);
    on(&run_, &RunSession::ended, this, &MainWindow::on_run_ended);

    // The status strip adds up what all runs have consumed.
    const auto count_anew = [this] {
        execution_status_widget->update_actions_count();
        execution_status_widget->reset_execution_storage();
        execution_status_widget->assign_execution_storage(GlobalContext::instance()->metrics_storage());
    };
    on(&run_, &RunSession::counts_anew, this, count_anew);
    on(&run_, &RunSession::block_finished, execution_status_widget,
       &ExecutionStatusWidget::update_actions_count);
    count_anew();
}

// The whole scenario, with variables as they are at its start.
bool MainWindow::run_scenario(bool is_scheduled)
{
    const BlockPtr& root = project().scenario.root;
    if (run_.is_running() || !session_.service()) {
        logger().warning(run_.is_running() ? "Action execution in progress"
                                           : "Tarvik service is not initialized");
        return false;
    }
    if (root->children().empty()) {
        logger().info("Scenario is empty, skipping execution");
        return false;
    }
    variables_.reset();
    variables_.clear_notifications();
    on_action_event_execute({.action = {root}, .is_root = true, .is_scheduled = is_scheduled});
    return true;
}

void MainWindow::on_action_event_execute(const ExecuteEventData& event)
{
    if (!session_.service() || event.action.empty())
        return logger().warning(event.action.empty() ? "Invalid action list"
                                                     : "Tarvik service is not initialized");
    reload_imported();
    const GeneralConfig& general = config_.data().general;
    const Path own_files = prepare_scenario_temp_dir(temporary_directory_.path().toStdString(),
                                                     slugify(project().name), event.is_root);
    files_widget->set_temp_dir(own_files);
    RunOptions options{.is_prod = environment_toggle_widget_->is_prod(),
                       .settings = run_settings(project().scenario.settings, general,
                                                default_scenario_or_system_locale(), event.is_scheduled),
                       .temporary_folder = own_files.string(),
                       .log_folder = GlobalContext::instance()->script_run_log_folder().string(),
                       .vault_entries = project().scenario.vault_entries,
                       .asks_for_secrets = !event.is_scheduled};
    if (event.force)
        for (const BlockPtr& block : event.action)
            options.forced_ids.insert(block->unique_id());

    RunOrder order{.blocks = event.action,
                   .robot = session_.service(),
                   .variables = variables_.mapping(),
                   .prepare = variables_.settling(),
                   .options = std::move(options),
                   .wait_after = general.wait_after_timeout};
    if (event.is_root)
        order.kept = {.scenario_name = project().name,
                      .project_file = project().file,
                      .start_time = DateTime::now_local(),
                      .execution_mode = event.is_scheduled ? ScenarioExecutionMode::SCHEDULED
                                                           : ScenarioExecutionMode::MANUAL};
    command_tree_view_model_->clear_all_execution();
    clear_detection();
    run_.start(std::move(order));
}

// The run waits for the answer. When it ends before, so does the form.
void MainWindow::show_form(int request, const Value& fields)
{
    auto* form = new InputFormDialog(fields, this);
    form->setAttribute(Qt::WA_DeleteOnClose);
    on(&run_, &RunSession::ended, form, &QDialog::close);
    on(form, &QDialog::finished, this, [this, form, request] {
        if (!run_.is_running())
            return;
        run_.answer(request, form->answers());
    });
    form->show(); // beside the window, in which the run can be stopped
}

void MainWindow::on_run_ended(const std::optional<RunFailure>& failure)
{
    commands_widget->set_state_finished();
    execution_status_widget->set_run_status(failure              ? ScenarioRunStatus::FAILED
                                            : run_.was_stopped() ? ScenarioRunStatus::STOPPED
                                                                 : ScenarioRunStatus::COMPLETED);
    update_controls();
    if (is_closing_)
        return end_when_idle();
    if (failure && !auto_mode_.is_at_work())
        show_failure_of_run(*failure);
}

void MainWindow::show_failure_of_run(const RunFailure& failure)
{
    CommandsTreeView* tree = commands_widget->treeView;
    const Block* failed = tree->failed_block();
    if (failed)
        tree->reveal(*failed);
    ExceptionDialog* message = show_failure(failure.summary, failure.detail);
    if (!message)
        return;
    if (failed)
        message->add_way(T("ExceptionDialog", "Show Block"), [this, tree] {
            left_tabs_upper->setCurrentWidget(commands_widget);
            if (const Block* failed = tree->failed_block())
                tree->select(*failed);
            tree->setFocus();
        });
    message->add_way(T("ExceptionDialog", "Show Log"), [this, log = failure.log] {
        wanted_log_ = log;
        open_wanted_log();
    });
}

}
