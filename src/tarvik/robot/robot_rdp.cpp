/*
 * Makes the members of RDPRobot and the table that describes them from one method list.
 */
#include "tarvik/robot/robot_rdp.h"

#include "tarvik/robot/define_methods.h"

namespace tarvik {

using Self = RDPRobot;
TARVIK_RDP_ROBOT_METHODS(TARVIK_DEFINE_METHOD)

const std::vector<RobotMethod>& RDPRobot::methods()
{
    static const std::vector<RobotMethod> methods{TARVIK_RDP_ROBOT_METHODS(TARVIK_DESCRIBE_METHOD)};
    return methods;
}

}
