#pragma once

#include "tarvik/robot/action.h"
#include "tarvik/robot/arguments.h"
#include "tarvik/robot/waiting.h"

namespace tarvik {

// These four act on one element after the other. Each is searched on the screen that the one before it left.
struct MouseClick : BaseRobotAction<MouseClick, "core.device">
{
    AnyNumber<SearchTarget> elements;
    int offset_x = 0;
    int offset_y = 0;
    bool hold_button = false;
    std::optional<bool> skip_waiting;
    Wait wait;
    bool move_away = false;

    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct MouseDoubleClick : BaseRobotAction<MouseDoubleClick, "core.device">
{
    AnyNumber<SearchTarget> elements;
    int offset_x = 0;
    int offset_y = 0;
    std::optional<bool> skip_waiting;
    Wait wait;
    bool move_away = false;

    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct MouseRightClick : BaseRobotAction<MouseRightClick, "core.device">
{
    AnyNumber<SearchTarget> elements;
    int offset_x = 0;
    int offset_y = 0;
    std::optional<bool> skip_waiting;
    Wait wait;
    bool move_away = false;

    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct MouseMove : BaseRobotAction<MouseMove, "core.device">
{
    AnyNumber<SearchTarget> elements;
    int offset_x = 0;
    int offset_y = 0;
    std::optional<bool> skip_waiting;
    Wait wait;

    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// To a place that nothing occupies.
struct MouseMoveAway : BaseRobotAction<MouseMoveAway, "core.device">
{
    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct MouseRelease : BaseRobotAction<MouseRelease, "core.device">
{
    std::optional<bool> skip_waiting;
    Wait wait;

    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct MouseDrag : BaseRobotAction<MouseDrag, "core.device">
{
    Required<SearchTarget> start;
    Required<SearchTarget> end;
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

struct GetDisplayInfo : BaseRobotAction<GetDisplayInfo, "core.device">
{
    Area execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct DragPoint
{
    const BoundBox& box;
    int offset_x = 0;
};
// Presses the left button on the first point, moves to the second and releases it, also when the move fails.
void drag(BaseDevice& device, const DragPoint& from, const DragPoint& to);

}
