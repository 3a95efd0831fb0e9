#pragma once

#include "tarvik/image/screen_codec.h"
#include "tarvik/robot/action.h"
#include "tarvik/robot/arguments.h"

namespace tarvik {

struct GetStableScreen : BaseRobotAction<GetStableScreen, "core.image_collector">
{
    Screen execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct GetCurrentScreen : BaseRobotAction<GetCurrentScreen, "core.image_collector">
{
    Screen execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// How long a wait for a settled screen may last. Once a script has set it, its end is no error.
struct SetAnimationTimeout : BaseRobotAction<SetAnimationTimeout, "core.image_collector">
{
    Required<std::optional<int>> timeout; // seconds; nothing = without limit

    std::shared_ptr<BaseContextSetter> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct GetAnimationTimeout : BaseRobotAction<GetAnimationTimeout, "core.image_collector">
{
    std::optional<int> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct SetScreenStabilityTime : BaseRobotAction<SetScreenStabilityTime, "core.image_collector">
{
    Required<double> time_to_stability;

    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct GetScreenStabilityTime : BaseRobotAction<GetScreenStabilityTime, "core.image_collector">
{
    std::optional<double> execute(ServiceFactory& services) const; // nothing for still images
    static const RecordType& record_type();
};

struct SetTargetFPS : BaseRobotAction<SetTargetFPS, "core.image_collector">
{
    Required<int> fps_limit;

    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct GetTargetFPS : BaseRobotAction<GetTargetFPS, "core.image_collector">
{
    std::optional<int> execute(ServiceFactory& services) const; // nothing for still images
    static const RecordType& record_type();
};

}
