#pragma once

#include "tarvik/logging/logger.h"
#include "tarvik/run/metrics.h"
#include "tarvik/run/step_run.h"

#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <thread>
#include <vector>

namespace tarvik {

class BaseStep;

// The step runs of one scenario run: a tree below one root, and the runs that are open now. Each thread opens
// and closes its own, and the outermost ones of all threads stand below the root.
class StepsRunHandler
{
public:
    explicit StepsRunHandler(std::shared_ptr<MetricsStorage> metrics);

    std::shared_ptr<const StepRun> root_step() const { return root_; }
    std::shared_ptr<const StepRun> current_step() const; // of this thread; the root when it has none open
    std::string tree() const;

    std::shared_ptr<StepRun> start_step(const BaseStep& step);
    // Closes this thread's innermost run, which must be the given one, and counts its metric.
    void end_step(const StepRun& step, std::optional<StepRunException> exception = {},
                  const std::optional<StepMetric>& step_metric = {});
    // Closes the root run when the scenario ends, with what ended it.
    void finish(std::optional<StepRunException> exception = {});

private:
    const std::shared_ptr<StepRun>& innermost() const; // the caller holds the mutex
    void show_in_logs() const;

    const std::shared_ptr<MetricsStorage> metrics_;
    const std::shared_ptr<StepRun> root_;
    mutable std::mutex mutex_;
    std::map<std::thread::id, std::vector<std::shared_ptr<StepRun>>> open_; // the innermost last
};

// Writes this thread's innermost open step into a log record. A thread without steps helps the only one that
// has some. Any thread may log at any time, so this asks no handler.
void fill_in_step(LogRecord& record);

}
