#include "tarvik/robot/robots.h"

#include <algorithm>

namespace tarvik {

const RobotMethod* RobotClass::method(std::string_view name) const
{
    auto found = std::ranges::find(methods, name, &RobotMethod::name);
    if (found != methods.end())
        return &*found;
    return base.empty() ? nullptr : robot_class(base).method(name);
}

const std::vector<RobotClass>& robot_classes()
{
    static const std::vector<RobotClass> classes{
        {"BaseRobot", "", "tarvik.core.robots.robot_base", BaseRobot::methods()},
        {"DynamicRobot", "BaseRobot", "tarvik.core.robots.robot_dynamic", DynamicRobot::methods()},
        {"DesktopRobot", "DynamicRobot", "tarvik.core.robots.robot_device", DesktopRobot::methods()},
        {"WebRobot", "DynamicRobot", "tarvik.core.robots.robot_device", WebRobot::methods()},
        {"RDPRobot", "DynamicRobot", "tarvik.core.robots.robot_device", RDPRobot::methods()},
        {"StaticRobot", "BaseRobot", "tarvik.core.robots.robot_static", StaticRobot::methods()},
    };
    return classes;
}

const RobotClass& robot_class(std::string_view name)
{
    auto found = std::ranges::find(robot_classes(), name, &RobotClass::name);
    if (found == robot_classes().end())
        throw KeyError("There is no robot of the kind '" + std::string(name) + "'.");
    return *found;
}

}
