#pragma once

#include "tarvik/image/screen_codec.h"
#include "tarvik/robot/action.h"
#include "tarvik/robot/arguments.h"

namespace tarvik {

struct SetImage : BaseRobotAction<SetImage, "core.find">
{
    Required<Screen> screen;

    void execute(ServiceFactory& services) const; // throws TypeError on a live robot
    static const RecordType& record_type();
};

}
