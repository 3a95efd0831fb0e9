#pragma once

#include "tarvik/actions/action.h"
#include "tarvik/robot/service_factory.h"

namespace tarvik {

// An action on a robot: MouseRelease{.wait = false}(services).
template <class Self, LoggerPath PATH>
class BaseRobotAction : public BaseAction<Self, PATH>
{
public:
    auto operator()(ServiceFactory& services) const
    {
        this->attach_robot_id(services.robot_id());
        return BaseAction<Self, PATH>::operator()(services);
    }
};

}
