/*
 * Expands the desktop method list twice, into the member definitions and into the table that
 * methods() returns.
 */
#include "tarvik/robot/robot_desktop.h"

#include "tarvik/robot/define_methods.h"

namespace tarvik {

using Self = DesktopRobot;
TARVIK_DESKTOP_ROBOT_METHODS(TARVIK_DEFINE_METHOD)

const std::vector<RobotMethod>& DesktopRobot::methods()
{
    static const std::vector<RobotMethod> methods{TARVIK_DESKTOP_ROBOT_METHODS(TARVIK_DESCRIBE_METHOD)};
    return methods;
}

}
