/*
 * Declares a dynamic robot that adds the web method list and its table.
 */
#pragma once

#include "tarvik/robot/robot_dynamic.h"

namespace tarvik {

// Works a browser.
class WebRobot : public DynamicRobot
{
public:
    using DynamicRobot::DynamicRobot;

    TARVIK_WEB_ROBOT_METHODS(TARVIK_ROBOT_METHOD)
    static const std::vector<RobotMethod>& methods();
};

}
