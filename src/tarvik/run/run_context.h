#pragma once

#include "tarvik/run/step_run.h"

#include <memory>

namespace tarvik {

class Logger;
class RunningScenario;

// What scenario code sees of the running scenario and its innermost open step.
class RunContext
{
public:
    RunContext(std::shared_ptr<RunningScenario> scenario, std::shared_ptr<const StepRun> step)
        : scenario_(std::move(scenario)), step_(std::move(step))
    {
    }

    const std::shared_ptr<RunningScenario>& scenario() const { return scenario_; }
    const std::shared_ptr<const StepRun>& step() const { return step_; }
    std::shared_ptr<const StepRun> error_step() const; // the deepest that failed; null when none did
    Logger& logger() const;

private:
    std::shared_ptr<RunningScenario> scenario_;
    std::shared_ptr<const StepRun> step_;
};

// Throws RuntimeError when no scenario runs.
RunContext get_run_context();

}
