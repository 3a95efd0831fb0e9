/*
 * Turns the dynamic method list into the members of DynamicRobot and into the table that describes
 * them.
 */
#include "tarvik/robot/robot_dynamic.h"

#include "tarvik/robot/define_methods.h"

namespace tarvik {

using Self = DynamicRobot;
TARVIK_DYNAMIC_ROBOT_METHODS(TARVIK_DEFINE_METHOD)

const std::vector<RobotMethod>& DynamicRobot::methods()
{
    static const std::vector<RobotMethod> methods{TARVIK_DYNAMIC_ROBOT_METHODS(TARVIK_DESCRIBE_METHOD)};
    return methods;
}

}
