#include "editor/ui/window/run_session.h"

#include "editor/core/log/editor_log.h"
#include "editor/core/run/missing_secrets.h"
#include "editor/core/run/notifications.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/support/guarded.h"
#include "tarvik/base/date_time.h"
#include "tarvik/run/global_context.h"

namespace tarvik::editor {

namespace {

Logger& logger()
{
    return get_editor_logger("main");
}

void add_report(ScenarioRunStorage& run, const PyRef& variables, const std::string& title,
                const std::string& failure)
{
    try {
        if (notifications_in(variables).empty())
            return;
        RenderedReport report = render_report(title, variables, failure);
        run.report_html = std::move(report.html);
        run.report_plain_text = std::move(report.plain_text);
    } catch (const std::exception& error) {
        logger().warning(std::string("Failed to render run report: ") + error.what());
    }
}

}

RunSession::RunSession(std::filesystem::path archives) : archives_(std::move(archives))
{
    on(&saver_, &RunSaver::saved, this, &RunSession::saved);
}

void RunSession::start(RunOrder order)
{
    if (executor_)
        throw RuntimeError("Another run is under way");
    logger().info("Starting action execution - check tarvik logs for more details");
    record_.reset(); // of a run that could not start
    if (order.kept)
        record_ = {.root = *order.blocks.begin(),
                   .storage = {.root_action = (*order.blocks.begin())->copy(true),
                               .properties = std::move(*order.kept)}};
    auto executor = std::make_unique<ActionExecutor>(
        std::move(order.blocks), std::move(order.robot), std::move(order.variables), std::move(order.options),
        order.wait_after, record_ ? record_->storage.log_data : nullptr, std::move(order.prepare));
    take_metrics(); // that of teaching the robot is none of the run
    on(executor.get(), &ActionExecutor::action_finished, this, &RunSession::block_finished);
    on(executor.get(), &ActionExecutor::interaction_requested, this,
       [this](int request, const QString& what, const Value& values) {
           if (what == "input_form")
               Q_EMIT form_requested(request, values);
           else if (what == SECRETS_REQUEST)
               Q_EMIT secrets_requested(request, values);
           else
               executor_->refuse(request, "Unsupported interaction type: " + what.toStdString());
       });
    on(executor.get(), &ActionExecutor::error, this, [this](const QString& summary, const QString& detail) {
        failure_ = {summary, detail};
    });
    on(executor.get(), &ActionExecutor::finished, this, &RunSession::finish);
    executor->start();
    executor_ = std::move(executor);
    is_released_ = was_stopped_ = false;
    Q_EMIT started();
}

void RunSession::stop()
{
    stop_with(ScenarioEndStatus::CANCELLED, false);
}

void RunSession::stop_by_force()
{
    stop_with(ScenarioEndStatus::FORCE_CANCELLED, true);
}

void RunSession::stop_with(ScenarioEndStatus status, bool by_force)
{
    if (!executor_)
        return;
    logger().info(by_force ? "Forced stopping action execution" : "Stopping action execution");
    executor_->stop(by_force);
    if (record_)
        record_->storage.properties.status = status;
    is_released_ = is_released_ || by_force;
    was_stopped_ = true;
    Q_EMIT stopped();
}

void RunSession::answer(int request, const Value& answer)
{
    if (executor_)
        executor_->answer(request, answer);
}

void RunSession::finish()
{
    logger().info("Action execution finished");
    const PyRef variables = executor_->last_variables();
    executor_.release()->deleteLater(); // it is telling us this
    const MetricsStorage used = take_metrics();
    std::optional<RunFailure> failure = std::exchange(failure_, {});
    last_failure_ = failure ? failure->summary : QString();
    std::filesystem::path log;
    if (failure)
        logger().error("Exception occurred: " + failure->detail.toStdString());
    if (auto record = std::exchange(record_, {})) {
        if (failure)
            record->storage.properties.status = ScenarioEndStatus::FAILURE;
        log = save(std::move(*record), variables, used);
    }
    if (failure)
        failure->log = log.empty() ? GlobalContext::instance()->script_run_log_folder() : log;
    Q_EMIT ended(failure);
}

std::filesystem::path RunSession::save(Record record, const PyRef& variables, const MetricsStorage& used)
{
    logger().info("Saving run log");
    const DateTime end = DateTime::now_local();
    const auto run = std::make_shared<ScenarioRunStorage>(std::move(record.storage));
    run->add_state(*record.root);
    run->properties.end_time = end;
    run->properties.metrics_storage = used;
    const auto place = std::make_shared<PlaceOfArchive>(
        archives_, run->properties.scenario_name + format_time(end, "_%Y-%m-%d_%H-%M-%S"));
    saver_.save([run, place, variables, title = T("MainWindow", "Tarvik Editor Report").toStdString(),
                 failure = last_failure_.toStdString()] {
        add_report(*run, variables, title, failure);
        run->save_as_zip(place->file);
        place->lock->unlock();
    });
    return place->file;
}

// What robots have consumed since the last call.
MetricsStorage RunSession::take_metrics()
{
    Q_EMIT counts_anew();
    return std::exchange(*GlobalContext::instance()->metrics_storage(), {});
}

}

#include "moc_run_session.cpp"
