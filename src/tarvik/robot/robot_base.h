#pragma once

#include "tarvik/base/host.h"
#include "tarvik/geometry/results.h"
#include "tarvik/robot/methods.h"
#include "tarvik/robot/robot_method.h"

#include <filesystem>

namespace tarvik {

// For one search object its boxes, its only box or nothing; for several their lists, or nothing when all
// are empty.
GetResult process_many_list_return_value(ManyBoxes boxes);

template <class Action>
using RobotResult =
    std::conditional_t<std::same_as<ActionResult<Action>, ManyBoxes>, GetResult, ActionResult<Action>>;

// Declares what the lists in methods.h say:
//
//   robot->click({.elements = {Text("Save")}, .move_away = true});
//
#define TARVIK_ROBOT_METHOD(name, Action, ...) RobotResult<Action> name(const Action& arguments = {});

// Works with one screen: looks, finds and checks. All kinds of robots do that.
class BaseRobot : public ClosableService, public std::enable_shared_from_this<BaseRobot>
{
public:
    explicit BaseRobot(std::shared_ptr<ServiceFactory> service_factory);

    const DeviceSpecs& device_specs() const { return runner_manager_->specs(); }
    const std::string& robot_id() const { return runner_manager_->robot_id(); }
    const std::shared_ptr<ServiceFactory>& ser_fact() const; // throws RuntimeError once the robot is closed

    // The global context closes the robot at the end of the process, if nobody did before.
    void start(bool paused = false, const std::optional<std::filesystem::path>& logging_folder = {});
    void pause(); // a paused robot sees nothing and refuses to act
    void unpause();
    void close() override;

    TARVIK_BASE_ROBOT_METHODS(TARVIK_ROBOT_METHOD)
    static const std::vector<RobotMethod>& methods(); // its own; those of a base class come from there

    std::string text_form() const override; // <DesktopRobot desktop-Xy_12a>

protected:
    template <class Action>
    RobotResult<Action> run(const char* name, const Action& action)
    {
        check_arguments(action);
        if constexpr (requires { Action::DEPRECATED; })
            warn_deprecated(Action::DEPRECATED);
        ServiceFactory& services = *ser_fact();
        try {
            if constexpr (std::same_as<decltype(action(services)), ManyBoxes>)
                return process_many_list_return_value(action(services));
            else
                return action(services);
        } catch (const std::exception& error) {
            log_failure(name, error);
            throw;
        }
    }

private:
    TarvikLoggerAdapter logger() const;
    void log_failure(const char* method, const std::exception& error) const;

    const std::shared_ptr<ServiceFactory> service_factory_;
    const std::shared_ptr<BaseRunnerManager> runner_manager_;
};

}
