/*
 * Defines the members of StaticRobot and their table of descriptions from the same method list.
 */
#include "tarvik/robot/robot_static.h"

#include "tarvik/robot/define_methods.h"

namespace tarvik {

using Self = StaticRobot;
TARVIK_STATIC_ROBOT_METHODS(TARVIK_DEFINE_METHOD)

const std::vector<RobotMethod>& StaticRobot::methods()
{
    static const std::vector<RobotMethod> methods{TARVIK_STATIC_ROBOT_METHODS(TARVIK_DESCRIBE_METHOD)};
    return methods;
}

}
