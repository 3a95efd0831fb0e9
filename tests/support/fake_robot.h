/*
 * Puts a real robot on top of fake services, so that tests can call its methods directly or by
 * name and look at the fake device underneath.
 */
#pragma once

#include "support/fake_services.h"
#include "tarvik/robot/robots.h"

namespace tarvik {

template <class Robot = DesktopRobot>
struct FakeRobot
{
    std::shared_ptr<FakeServices> services = std::make_shared<FakeServices>();
    std::shared_ptr<Robot> robot = std::make_shared<Robot>(services);

    Robot* operator->() const { return robot.get(); }
    Robot& operator*() const { return *robot; }
    FakeDevice& device() const { return services->device(); }

    // As a script does it:  robot.call("scroll_up", {3}, {{"wait", false}})
    Value call(std::string_view method, const ValueList& positional = {}, const ValueMap& named = {}) const
    {
        // Finds the method by its name in the table registered for the robot's class, then applies
        // it to this robot.
        return (*robot_class(type_name(typeid(Robot))).method(method))(*robot, positional, named);
    }
};

}
