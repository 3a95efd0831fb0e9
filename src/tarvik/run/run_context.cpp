/*
 * Finds the running scenario through the global context and pairs it with its current step. The
 * result is a snapshot: it keeps the step it was made with when others open or close later.
 */
#include "tarvik/run/run_context.h"

#include "tarvik/logging/logger.h"
#include "tarvik/run/global_context.h"
#include "tarvik/run/steps_run_handler.h"

namespace tarvik {

std::shared_ptr<const StepRun> RunContext::error_step() const
{
    // The pointer shares ownership with step_ but points at the sub-step, so holding it keeps the
    // whole tree below step_ alive.
    return {step_, step_->deepest_error_sub_step()}; // lives as long as the tree
}

Logger& RunContext::logger() const
{
    return get_logger("core.context.StepRun");
}

RunContext get_run_context()
{
    auto context = get_global_context();
    if (!context)
        throw RuntimeError("Global context is not initialized");
    auto scenario = context->scenario();
    if (!scenario)
        throw RuntimeError("Run context is not available, no scenario is running.");
    auto step = scenario->steps_run_handler()->current_step();
    return {std::move(scenario), std::move(step)};
}

}
