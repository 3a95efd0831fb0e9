/*
 * Keeps the tree of step runs of a scenario and, for each thread, a stack of its open runs.
 * start_step hangs a run below the thread's innermost one and pushes it, end_step closes and pops
 * it, and finish closes the root once no stack is left. After each start or end the labels of the
 * innermost runs are copied into a table shared by the whole process, from which fill_in_step
 * serves the log records.
 */
#include "tarvik/run/steps_run_handler.h"

#include "tarvik/base/digest.h"
#include "tarvik/run/step.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

struct StepLabels
{
    std::string name, id, run_id;
};

struct LabelsInLogs
{
    std::mutex mutex;
    std::map<std::thread::id, StepLabels> of_threads;
};

LabelsInLogs& labels_in_logs()
{
    static auto* labels = new LabelsInLogs; // logs are written until the end
    return *labels;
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
    : metrics_(std::move(metrics)), root_(new_run("", BaseStep::ROOT_NAME, {}))
{
}

const std::shared_ptr<StepRun>& StepsRunHandler::innermost() const
{
    auto own = open_.find(std::this_thread::get_id());
    // Taking the last element is valid because end_step erases a thread's entry as soon as its
    // stack is empty.
    return own == open_.end() ? root_ : own->second.back();
}

void StepsRunHandler::show_in_logs() const
{
    // The table is built first, so the logs' mutex is held just for the swap. It is replaced as a
    // whole, which also drops threads that have closed their last step.
    std::map<std::thread::id, StepLabels> labels;
    for (const auto& [thread, runs] : open_) {
        const StepRun& run = *runs.back();
        labels.emplace(thread, StepLabels{run.name, hash_blake2s(run.name), run.id});
    }
    std::lock_guard lock(labels_in_logs().mutex);
    labels_in_logs().of_threads = std::move(labels);
}

std::shared_ptr<const StepRun> StepsRunHandler::current_step() const
{
    std::lock_guard lock(mutex_);
    return innermost();
}

std::string StepsRunHandler::tree() const
{
    std::lock_guard lock(mutex_);
    return root_->tree();
}

std::shared_ptr<StepRun> StepsRunHandler::start_step(const BaseStep& step)
{
    std::lock_guard lock(mutex_);
    StepRun& parent = *innermost();
    // The id must be made before the run joins sub_steps, or the first child would be numbered 2.
    auto run = new_run(generate_children_id(parent), step.name(), step.description());
    parent.sub_steps.push_back(run);
    open_[std::this_thread::get_id()].push_back(run);
    show_in_logs();
    return run;
}

void StepsRunHandler::end_step(const StepRun& step, std::optional<StepRunException> exception,
                               const std::optional<StepMetric>& step_metric)
{
    std::lock_guard lock(mutex_);
    auto own = open_.find(std::this_thread::get_id());
    // innermost() would not do here: it falls back to the root, which a step must not close.
    if (own == open_.end())
        throw RuntimeError(fmt::format("Finishing {} step, which is not allowed", BaseStep::ROOT_NAME));
    StepRun& current = *own->second.back();
    if (step.id != current.id)
        throw RuntimeError(
            fmt::format("Different step is finished '{}', than started '{}'", step.id, current.id));
    // A warning counts as a success. This is read before the exception is moved away.
    bool success = !exception || exception->warning;
    current.finish(std::move(exception));
    if (step_metric)
        metrics_->increment_additional_metric(*step_metric, success);
    own->second.pop_back();
    if (own->second.empty())
        open_.erase(own);
    show_in_logs();
}

void StepsRunHandler::finish(std::optional<StepRunException> exception)
{
    std::lock_guard lock(mutex_);
    // The root takes its state from its sub steps, so they all have to be closed by then.
    if (!open_.empty())
        throw RuntimeError("Some steps are not finished");
    root_->finish(std::move(exception));
}

void fill_in_step(LogRecord& record)
{
    auto& [mutex, labels] = labels_in_logs();
    std::lock_guard lock(mutex);
    auto own = labels.find(std::this_thread::get_id());
    // A worker thread without steps thus logs under the step that started it, say. With two or
    // more threads in the table the choice would be ambiguous, and the record stays unlabelled.
    if (own == labels.end() && labels.size() == 1)
        own = labels.begin();
    if (own == labels.end())
        return;
    // Values already set in the record win.
    auto fill = [](std::string& field, const std::string& value) {
        if (field.empty())
            field = value;
    };
    fill(record.step_name, own->second.name);
    fill(record.step_id, own->second.id);
    fill(record.step_run_id, own->second.run_id);
}

}
