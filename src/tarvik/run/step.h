#pragma once

#include "tarvik/run/step_metric.h"
#include "tarvik/run/step_run.h"

#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>

namespace tarvik {

class StepsRunHandler;

struct StepOptions
{
    std::string name = "FunctionStep";
    std::optional<std::string> description;
    std::optional<StepMetric> metric; // counted at every call
};

// What a step is, however often it runs. Steps of the same name are the same step.
class BaseStep
{
public:
    static constexpr const char* ROOT_NAME = "__root__"; // of a scenario's root run, which no call opens

    explicit BaseStep(StepOptions options);

    const std::string& id() const { return id_; } // eight hexadecimal characters, from the name
    const std::string& name() const { return options_.name; }
    const std::optional<std::string>& description() const { return options_.description; }
    const std::optional<StepMetric>& metric() const { return options_.metric; }

    bool operator==(const BaseStep& other) const { return id_ == other.id_; }

private:
    StepOptions options_;
    std::string id_;
};

// One call of a step: opens a run below the innermost open one of the running scenario. Without a scenario it
// warns and records nothing. Must be finished or failed, whatever ends the call.
class StepCall
{
public:
    explicit StepCall(const BaseStep& step);

    const std::shared_ptr<StepRun>& run() const { return run_; } // null without a scenario

    void finish();
    void fail(StepRunException exception) noexcept; // the caller passes the exception on

private:
    const BaseStep& step_;
    std::shared_ptr<StepsRunHandler> handler_;
    std::shared_ptr<StepRun> run_;
};

template <class Function>
class FunctionStep : public BaseStep
{
public:
    FunctionStep(Function function, StepOptions options)
        : BaseStep(std::move(options)), function_(std::move(function))
    {
    }

    template <class... Arguments>
    std::invoke_result_t<const Function&, Arguments...> operator()(Arguments&&... arguments) const
    {
        using Result = std::invoke_result_t<const Function&, Arguments...>;
        StepCall call(*this);
        auto run = [&]() -> Result {
            try {
                return std::invoke(function_, std::forward<Arguments>(arguments)...);
            } catch (...) {
                call.fail(StepRunException::of(std::current_exception()));
                throw;
            }
        };
        if constexpr (std::is_void_v<Result>) {
            run();
            call.finish();
        } else {
            Result result = run();
            call.finish();
            return result;
        }
    }

private:
    Function function_;
};

// Makes a function a step of the scenario:
//
//   const auto log_in = step([](const std::string& user) { ... }, {.name = "log in"});
//   log_in("ann");
//
template <class Function>
FunctionStep<Function> step(Function function, StepOptions options = {})
{
    return {std::move(function), std::move(options)};
}

}
