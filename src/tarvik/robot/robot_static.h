#pragma once

#include "tarvik/robot/robot_base.h"

namespace tarvik {

// Works with pictures that a script hands to it.
class StaticRobot : public BaseRobot
{
public:
    using BaseRobot::BaseRobot;

    TARVIK_STATIC_ROBOT_METHODS(TARVIK_ROBOT_METHOD)
    static const std::vector<RobotMethod>& methods();
};

}
