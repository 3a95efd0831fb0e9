/*
 * Declares the robot actions that read, set, narrow and checkpoint the working area, the part of
 * the screen where searches look. An action is a struct whose fields are its arguments and whose
 * const `execute` does the work through the services passed in, so the fields have to be filled
 * before the call. The actions that set or limit the area hand back a shared WorkingAreaContext. A
 * checkpoint links two of them by name: AddWorkingAreaCheckpoint keeps a screen, and
 * SetWorkingAreaByCheckpoint refers to it later.
 */
#pragma once

#include "tarvik/robot/action.h"
#include "tarvik/robot/active_elements.h"

namespace tarvik {

struct GetWorkingArea : BaseRobotAction<GetWorkingArea, "core.area">
{
    // The result may be empty, so test it before reading a box from it.
    std::optional<BoundBox> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct SetWorkingArea : BaseRobotAction<SetWorkingArea, "core.area">
{
    static constexpr const char* DEPRECATED =
        "This method is deprecated, and will be removed in future version. Please use instead `set()` method "
        "with `WorkingArea` as argument.";

    Required<std::optional<SearchTarget>> area; // nothing = the whole screen
    bool check_stability_outside = false;

    std::shared_ptr<WorkingAreaContext> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct SetWorkingAreaByGrid : BaseRobotAction<SetWorkingAreaByGrid, "core.area">
{
    static constexpr const char* DEPRECATED =
        "This method is deprecated, and will be removed in future version. Please use instead `set()` method "
        "with `WorkingAreaByGrid` as argument.";

    Required<SearchTarget> row_area;
    // WorkingAreaByGrid calls its counterpart `column_area`; code that passes one on to the other
    // has to map the name.
    Required<SearchTarget> col_area;
    int max_width = 0;
    int max_height = 0;
    bool check_stability_outside = false;

    std::shared_ptr<WorkingAreaContext> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct SetWorkingAreaAsIntersection : BaseRobotAction<SetWorkingAreaAsIntersection, "core.area">
{
    static constexpr const char* DEPRECATED =
        "This method is deprecated, and will be removed in future version. Please use instead `set()` method "
        "with `WorkingAreaAsIntersection` as argument.";

    Required<SearchTarget> first_area;
    Required<SearchTarget> second_area;
    // May stay empty, since the two required areas are enough for an intersection.
    AnyNumber<SearchTarget> extra_areas;
    bool check_stability_outside = false;

    std::shared_ptr<WorkingAreaContext> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// Keeps the screen under a name, to find out later where it has changed.
struct AddWorkingAreaCheckpoint : BaseRobotAction<AddWorkingAreaCheckpoint, "core.area">
{
    Required<std::string> checkpoint_name;
    bool use_full_screen = false;
    // By default a second checkpoint of the same name replaces the first.
    bool overwrite = true;

    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct SetWorkingAreaByCheckpoint : BaseRobotAction<SetWorkingAreaByCheckpoint, "core.area">
{
    Required<std::string> checkpoint_name;
    bool use_full_screen = false;
    bool check_stability_outside = false;

    std::shared_ptr<WorkingAreaContext> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// Moves borders of the working area to edges of an element.
struct LimitWorkingArea : BaseRobotAction<LimitWorkingArea, "core.area">
{
    Required<SearchTarget> limit_element;
    // The four sides are chosen independently, and a side without a value stays where it is. Which
    // edge of the element a side takes decides whether the element itself remains inside the area.
    std::optional<WorkingAreaLimit> top;
    std::optional<WorkingAreaLimit> bottom;
    std::optional<WorkingAreaLimit> left;
    std::optional<WorkingAreaLimit> right;
    bool check_stability_outside = false;

    std::shared_ptr<WorkingAreaContext> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// What has changed since a checkpoint, out of what two ways of comparing have found.
BoundBox select_working_area(const WorkingAreaCheckpoint& checkpoint, std::vector<BoundBox> by_structure,
                             std::vector<BoundBox> by_pixels);

}
