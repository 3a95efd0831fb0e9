#pragma once

#include "tarvik/robot/action.h"
#include "tarvik/robot/actions/device_switch.h"
#include "tarvik/robot/arguments.h"
#include "tarvik/robot/waiting.h"

namespace tarvik {

// An address without a scheme is refused with a ValueError.
struct GoToUrl : BaseRobotAction<GoToUrl, "core.device_web">
{
    Required<std::string> url;
    Wait wait;

    void check() const;
    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct GetCurrentUrl : BaseRobotAction<GetCurrentUrl, "core.device_web">
{
    std::string execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// The robot stays on the new tab.
struct GoToUrlInNewTab : BaseRobotAction<GoToUrlInNewTab, "core.device_web">
{
    Required<std::string> url;

    void check() const;
    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct CloseTab : BaseRobotAction<CloseTab, "core.device_web">
{
    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct SwitchTab : BaseRobotAction<SwitchTab, "core.device_web">
{
    Required<int> tab_id; // ValueError for one that is not there

    std::shared_ptr<BaseContextSetter> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct ExecuteScript : BaseRobotAction<ExecuteScript, "core.device_web">
{
    Required<std::string> script;

    Value execute(ServiceFactory& services) const; // what the script returns
    static const RecordType& record_type();
};

}
