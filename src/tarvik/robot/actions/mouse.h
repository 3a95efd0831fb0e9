#pragma once

#include "tarvik/robot/action.h"
#include "tarvik/robot/arguments.h"
#include "tarvik/robot/waiting.h"

namespace tarvik {

struct MouseRelease : BaseRobotAction<MouseRelease, "core.device">
{
    std::optional<bool> skip_waiting;
    Wait wait;

    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct ScrollUp : BaseRobotAction<ScrollUp, "core.device">
{
    int scroll_n_times = 1;
    std::optional<bool> skip_waiting;
    Wait wait;

    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct ScrollDown : BaseRobotAction<ScrollDown, "core.device">
{
    int scroll_n_times = 1;
    std::optional<bool> skip_waiting;
    Wait wait;

    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

}
