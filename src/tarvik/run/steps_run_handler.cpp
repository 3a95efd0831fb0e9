#include "tarvik/run/steps_run_handler.h"

#include "tarvik/base/digest.h"
#include "tarvik/run/step.h"

#include <atomic>
#include <fmt/format.h>

namespace tarvik {

namespace {

struct StepLabels
{
    std::string name, id, run_id;
};

std::atomic<std::shared_ptr<const StepLabels>>& labels_in_logs()
{
    static auto* labels =
        new std::atomic<std::shared_ptr<const StepLabels>>; // logs are written until the end
    return *labels;
}

void show_in_logs(const StepRun& run)
{
    bool is_root = run.id.empty();
    labels_in_logs() =
        is_root ? nullptr : std::make_shared<const StepLabels>(run.name, hash_blake2s(run.name), run.id);
}

std::shared_ptr<StepRun> new_run(std::string id, const std::string& name,
                                 const std::optional<std::string>& description)
{
    auto run = std::make_shared<StepRun>();
    run->id = std::move(id);
    run->name = name;
    run->description = description;
    run->start_datetime = DateTime::now_local();
    return run;
}

}

StepsRunHandler::StepsRunHandler(std::shared_ptr<MetricsStorage> metrics)
    : metrics_(std::move(metrics)), open_{new_run("", BaseStep::ROOT_NAME, {})}
{
}

std::shared_ptr<const StepRun> StepsRunHandler::root_step() const
{
    std::lock_guard lock(mutex_);
    return open_.front();
}

std::shared_ptr<const StepRun> StepsRunHandler::current_step() const
{
    std::lock_guard lock(mutex_);
    return open_.back();
}

std::string StepsRunHandler::tree() const
{
    std::lock_guard lock(mutex_);
    return open_.front()->tree();
}

std::shared_ptr<StepRun> StepsRunHandler::start_step(const BaseStep& step)
{
    std::lock_guard lock(mutex_);
    StepRun& parent = *open_.back();
    auto run = new_run(generate_children_id(parent), step.name(), step.description());
    parent.sub_steps.push_back(run);
    open_.push_back(run);
    show_in_logs(*run);
    return run;
}

void StepsRunHandler::end_step(const StepRun& step, std::optional<StepRunException> exception,
                               const std::optional<StepMetric>& step_metric)
{
    std::lock_guard lock(mutex_);
    if (open_.size() == 1)
        throw RuntimeError(fmt::format("Finishing {} step, which is not allowed", BaseStep::ROOT_NAME));
    StepRun& current = *open_.back();
    if (step.id != current.id)
        throw RuntimeError(
            fmt::format("Different step is finished '{}', than started '{}'", step.id, current.id));
    bool success = !exception || exception->warning;
    current.finish(std::move(exception));
    if (step_metric)
        metrics_->increment_additional_metric(*step_metric, success);
    open_.pop_back();
    show_in_logs(*open_.back());
}

void StepsRunHandler::finish(std::optional<StepRunException> exception)
{
    std::lock_guard lock(mutex_);
    if (open_.size() > 1)
        throw RuntimeError("Some steps are not finished");
    open_.front()->finish(std::move(exception));
}

void fill_in_step(LogRecord& record)
{
    auto labels = labels_in_logs().load();
    if (!labels)
        return;
    auto fill = [](std::string& field, const std::string& value) {
        if (field.empty())
            field = value;
    };
    fill(record.step_name, labels->name);
    fill(record.step_id, labels->id);
    fill(record.step_run_id, labels->run_id);
}

}
