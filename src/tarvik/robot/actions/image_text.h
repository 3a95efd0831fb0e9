#pragma once

#include "tarvik/image/screen.h"
#include "tarvik/robot/action.h"
#include "tarvik/robot/arguments.h"

namespace tarvik {

// The texts of any picture, each word in its column.
struct ImageExtractStructuredText : BaseRobotAction<ImageExtractStructuredText, "actions.actions">
{
    Required<Screen> image;

    std::string execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

}
