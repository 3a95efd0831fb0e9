#pragma once

#include "tarvik/robot/robot_dynamic.h"

namespace tarvik {

// Works the desktop of this machine.
class DesktopRobot : public DynamicRobot
{
public:
    using DynamicRobot::DynamicRobot;

    TARVIK_DESKTOP_ROBOT_METHODS(TARVIK_ROBOT_METHOD)
    static const std::vector<RobotMethod>& methods();
};

}
