/*
 * Ties one call of a step to the running scenario: the constructor opens a run in the scenario's
 * StepsRunHandler, and finish or fail must close it on the same thread. Without a scenario the
 * handler stays null and both do nothing.
 */
#include "tarvik/run/step.h"

#include "tarvik/base/digest.h"
#include "tarvik/base/host.h"
#include "tarvik/logging/logger.h"
#include "tarvik/run/global_context.h"
#include "tarvik/run/steps_run_handler.h"

namespace tarvik {

// The hash reads options_, which is initialized first because the class declares it before id_.
BaseStep::BaseStep(StepOptions options) : options_(std::move(options)), id_(hash_blake2s(options_.name)) {}

StepCall::StepCall(const BaseStep& step) : step_(step)
{
    auto context = get_global_context();
    auto scenario = context ? context->scenario() : nullptr;
    if (!scenario) {
        warn(context ? "Step can be run only while scenario is running, no additional @step features will be "
                       "available."
                     : "Step cannot be called without a global context, no additional @step features will be "
                       "available");
        return;
    }
    handler_ = scenario->steps_run_handler();
    run_ = handler_->start_step(step);
}

void StepCall::finish()
{
    if (handler_)
        handler_->end_step(*run_, {}, step_.metric());
}

void StepCall::fail(StepRunException exception) noexcept
{
    if (!handler_)
        return;
    // An error must not leave this noexcept method, as that would terminate the program and lose
    // the step's own exception.
    try {
        handler_->end_step(*run_, std::move(exception), step_.metric());
    } catch (const std::exception& error) {
        get_logger("core.utils.steps").exception("Step '" + step_.name() + "' was not closed", error);
    }
}

}
