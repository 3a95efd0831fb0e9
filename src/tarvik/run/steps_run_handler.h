#pragma once

#include "tarvik/logging/logger.h"
#include "tarvik/run/metrics.h"
#include "tarvik/run/step_run.h"

#include <memory>
#include <mutex>
#include <optional>
#include <vector>

namespace tarvik {

class BaseStep;

// The step runs of one scenario run: a tree below one root, and the run that is open now.
class StepsRunHandler
{
public:
    explicit StepsRunHandler(std::shared_ptr<MetricsStorage> metrics);

    std::shared_ptr<const StepRun> root_step() const;
    std::shared_ptr<const StepRun> current_step() const; // the root when no step is open
    std::string tree() const;

    std::shared_ptr<StepRun> start_step(const BaseStep& step);
    // Closes the innermost run, which must be the given one, and counts its metric.
    void end_step(const StepRun& step, std::optional<StepRunException> exception = {},
                  const std::optional<StepMetric>& step_metric = {});
    // Closes the root run when the scenario ends, with what ended it.
    void finish(std::optional<StepRunException> exception = {});

private:
    mutable std::mutex mutex_;
    std::shared_ptr<MetricsStorage> metrics_;
    std::vector<std::shared_ptr<StepRun>> open_; // from the root to the innermost
};

// Writes the innermost open step of the process into a log record. Any thread may log at any time, so this
// takes no lock.
void fill_in_step(LogRecord& record);

}
