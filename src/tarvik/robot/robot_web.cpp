/*
 * Uses the web method list for both the members of WebRobot and their table.
 */
#include "tarvik/robot/robot_web.h"

#include "tarvik/robot/define_methods.h"

namespace tarvik {

using Self = WebRobot;
TARVIK_WEB_ROBOT_METHODS(TARVIK_DEFINE_METHOD)

const std::vector<RobotMethod>& WebRobot::methods()
{
    static const std::vector<RobotMethod> methods{TARVIK_WEB_ROBOT_METHODS(TARVIK_DESCRIBE_METHOD)};
    return methods;
}

}
