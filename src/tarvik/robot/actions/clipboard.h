#pragma once

#include "tarvik/robot/action.h"
#include "tarvik/robot/arguments.h"

namespace tarvik {

// Marks a text with the mouse, from the left end of its box to the right one, and copies it.
struct HighlightAndCopyText : BaseRobotAction<HighlightAndCopyText, "core.device">
{
    Required<SearchTarget> element;
    int left_padding = 5;
    int right_padding = 5;

    std::string execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct GetClipboardText : BaseRobotAction<GetClipboardText, "core.device">
{
    std::string execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct SetClipboardText : BaseRobotAction<SetClipboardText, "core.device">
{
    Required<MaybeSecret> value;

    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

}
