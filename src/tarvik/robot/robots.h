#pragma once

#include "tarvik/robot/robot_base.h"

namespace tarvik {

// A class of robots: can what its base can, and what its list in methods.h says.
#define TARVIK_ROBOT(Robot, Base, METHODS)                                                                   \
    class Robot : public Base                                                                                \
    {                                                                                                        \
    public:                                                                                                  \
        using Base::Base;                                                                                    \
        METHODS(TARVIK_ROBOT_METHOD)                                                                         \
        static const std::vector<RobotMethod>& methods();                                                    \
    };

// Works a live target: points, clicks and types, and waits for what follows.
TARVIK_ROBOT(DynamicRobot, BaseRobot, TARVIK_DYNAMIC_ROBOT_METHODS)
// Works the desktop of this machine.
TARVIK_ROBOT(DesktopRobot, DynamicRobot, TARVIK_DESKTOP_ROBOT_METHODS)
// Works a browser.
TARVIK_ROBOT(WebRobot, DynamicRobot, TARVIK_WEB_ROBOT_METHODS)
// Works a remote Windows machine.
TARVIK_ROBOT(RDPRobot, DynamicRobot, TARVIK_RDP_ROBOT_METHODS)
// Works with pictures that a script hands to it.
TARVIK_ROBOT(StaticRobot, BaseRobot, TARVIK_STATIC_ROBOT_METHODS)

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
