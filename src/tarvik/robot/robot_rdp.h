/*
 * Declares a dynamic robot that adds the RDP method list and its own table.
 */
#pragma once

#include "tarvik/robot/robot_dynamic.h"

namespace tarvik {

// Works a remote Windows machine.
class RDPRobot : public DynamicRobot
{
public:
    using DynamicRobot::DynamicRobot;

    TARVIK_RDP_ROBOT_METHODS(TARVIK_ROBOT_METHOD)
    static const std::vector<RobotMethod>& methods();
};

}
