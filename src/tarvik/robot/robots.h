#pragma once

#include "tarvik/robot/robot_desktop.h"
#include "tarvik/robot/robot_rdp.h"
#include "tarvik/robot/robot_static.h"
#include "tarvik/robot/robot_web.h"

namespace tarvik {

// A kind of robot as scripts and the editor know it.
struct RobotClass
{
    std::string name;
    std::string base;   // the class whose methods it has too; empty for BaseRobot
    std::string module; // where scripts find it
    const std::vector<RobotMethod>& methods;

    const RobotMethod* method(std::string_view name) const; // its own or a base's; null when there is none
};

const std::vector<RobotClass>& robot_classes();       // a base stands before those that derive from it
const RobotClass& robot_class(std::string_view name); // throws KeyError

}
