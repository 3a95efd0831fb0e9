/*
 * Defines the robots' methods from their lists and gathers the tables into one description for
 * each class. A lookup starts at a class and follows the names of the bases, going back through
 * robot_class() at each step.
 */
#include "tarvik/robot/robots.h"

#include "tarvik/robot/define_methods.h"

#include <algorithm>

namespace tarvik {

// The lists pass the method's name first, so an adapter for each class puts the class name in
// front.
#define OF_DYNAMIC(name, Action, ...) TARVIK_DEFINE_METHOD(DynamicRobot, name, Action)
TARVIK_DYNAMIC_ROBOT_METHODS(OF_DYNAMIC)
TARVIK_DEFINE_TABLE(DynamicRobot, TARVIK_DYNAMIC_ROBOT_METHODS)

#define OF_DESKTOP(name, Action, ...) TARVIK_DEFINE_METHOD(DesktopRobot, name, Action)
TARVIK_DESKTOP_ROBOT_METHODS(OF_DESKTOP)
TARVIK_DEFINE_TABLE(DesktopRobot, TARVIK_DESKTOP_ROBOT_METHODS)

#define OF_WEB(name, Action, ...) TARVIK_DEFINE_METHOD(WebRobot, name, Action)
TARVIK_WEB_ROBOT_METHODS(OF_WEB)
TARVIK_DEFINE_TABLE(WebRobot, TARVIK_WEB_ROBOT_METHODS)

#define OF_RDP(name, Action, ...) TARVIK_DEFINE_METHOD(RDPRobot, name, Action)
TARVIK_RDP_ROBOT_METHODS(OF_RDP)
TARVIK_DEFINE_TABLE(RDPRobot, TARVIK_RDP_ROBOT_METHODS)

#define OF_STATIC(name, Action, ...) TARVIK_DEFINE_METHOD(StaticRobot, name, Action)
TARVIK_STATIC_ROBOT_METHODS(OF_STATIC)
TARVIK_DEFINE_TABLE(StaticRobot, TARVIK_STATIC_ROBOT_METHODS)

const RobotMethod* RobotClass::method(std::string_view name) const
{
    // The class's own table comes first, so it hides a base method of the same name. For WebRobot
    // the search goes on to DynamicRobot, then BaseRobot, and then gives null.
    auto found = std::ranges::find(methods, name, &RobotMethod::name);
    if (found != methods.end())
        return &*found;
    return base.empty() ? nullptr : robot_class(base).method(name);
}

const std::vector<RobotClass>& robot_classes()
{
    // A base name has to match an entry here, or a lookup that reaches it throws KeyError.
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
