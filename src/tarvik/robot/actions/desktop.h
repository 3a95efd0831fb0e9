#pragma once

#include "tarvik/robot/action.h"
#include "tarvik/robot/actions/device_switch.h"
#include "tarvik/robot/arguments.h"

namespace tarvik {

struct SwitchDisplay : BaseRobotAction<SwitchDisplay, "core.device_desktop">
{
    Required<int> display_id; // ValueError for one that the device has not

    std::shared_ptr<BaseContextSetter> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// Starts a program on this machine, without a shell.
struct StartProcess : BaseRobotAction<StartProcess, "core.device_desktop">
{
    Required<std::string> name;
    std::optional<std::vector<MaybeSecret>> args;
    bool keep_alive = false;

    int execute(ServiceFactory& services) const; // the process's number
    static const RecordType& record_type();
};

struct TerminateProcess : BaseRobotAction<TerminateProcess, "core.device_desktop">
{
    Required<int> ppid; // KeyError for a process that the robot did not start

    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

}
