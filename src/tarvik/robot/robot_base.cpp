/*
 * The part that all robots share: it ties a robot to its service factory and runner manager, from
 * start() through pausing to close(). The methods of the list at the end are generated, and each
 * passes its name and arguments to run().
 */
#include "tarvik/robot/robot_base.h"

#include "tarvik/robot/close_all.h"
#include "tarvik/robot/define_methods.h"
#include "tarvik/robot/search_failure.h"

#include <fmt/format.h>

namespace tarvik {

// One target with one box gives the box, one target with two boxes their list. Two targets give
// both lists, even if one is empty. No lists at all count as nothing found, so front() is safe to
// call below.
GetResult process_many_list_return_value(ManyBoxes boxes)
{
    if (std::ranges::all_of(boxes, [](const auto& list) { return list.empty(); }))
        return {};
    if (boxes.size() > 1)
        return boxes;
    if (boxes.front().size() == 1)
        return boxes.front().front();
    return boxes.front();
}

BaseRobot::BaseRobot(std::shared_ptr<ServiceFactory> service_factory)
    : service_factory_(std::move(service_factory)), runner_manager_(service_factory_->runner_manager())
{
}

const std::shared_ptr<ServiceFactory>& BaseRobot::ser_fact() const
{
    if (service_factory_->is_closed())
        throw RuntimeError("BaseRobot was closed, cannot access 'ser_fact' attribute");
    return service_factory_;
}

void BaseRobot::start(bool paused, const std::optional<std::filesystem::path>& logging_folder)
{
    const std::shared_ptr<GlobalContext>& context = ser_fact()->global_context();
    // shared_from_this() needs a robot that a shared_ptr already owns, so this can't move into the
    // constructor.
    context->register_service(shared_from_this());
    std::optional<std::filesystem::path> folder = logging_folder;
    // A folder given by the caller wins; without a logging context it stays empty.
    if (!folder && context->logging_context())
        folder = context->script_run_log_folder();
    runner_manager_->start(paused, folder);
}

void BaseRobot::pause()
{
    logger().info("-> Robot paused");
    runner_manager_->pause();
}

void BaseRobot::unpause()
{
    logger().info("-> Robot unpaused");
    runner_manager_->unpause();
}

void BaseRobot::close()
{
    if (!service_factory_->is_closed()) // the context closes every robot at its end
        logger().info("-> Closing Robot");
    // The runner manager closes before the services, and the services close even if it throws.
    close_all({[&] { runner_manager_->close(); }, [&] { service_factory_->close(); }});
}

std::string BaseRobot::text_form() const
{
    return fmt::format("<{} {}>", type_name(typeid(*this)), robot_id());
}

TarvikLoggerAdapter BaseRobot::logger() const
{
    return get_logger_advanced("core.robots." + type_name(typeid(*this)), robot_id());
}

void BaseRobot::log_failure(const char* method, const std::exception& error) const
{
    // Other errors are not logged here.
    if (auto* failure = dynamic_cast<const SearchObjectError*>(&error))
        log_search_failure(logger(), *service_factory_, method, *failure);
}

#define OF_BASE(name, Action, ...) TARVIK_DEFINE_METHOD(BaseRobot, name, Action)
TARVIK_BASE_ROBOT_METHODS(OF_BASE)
TARVIK_DEFINE_TABLE(BaseRobot, TARVIK_BASE_ROBOT_METHODS)

}
