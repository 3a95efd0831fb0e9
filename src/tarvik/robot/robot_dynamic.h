#pragma once

#include "tarvik/robot/robot_base.h"

namespace tarvik {

// Works a live target: points, clicks and types, and waits for what follows.
class DynamicRobot : public BaseRobot
{
public:
    using BaseRobot::BaseRobot;

    TARVIK_DYNAMIC_ROBOT_METHODS(TARVIK_ROBOT_METHOD)
    static const std::vector<RobotMethod>& methods();
};

}
