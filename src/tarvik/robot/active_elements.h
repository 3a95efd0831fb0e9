#pragma once

#include "tarvik/robot/arguments.h"
#include "tarvik/robot/service_factory.h"

#include <string>
#include <variant>
#include <vector>

// Masks and working areas as scripts describe them. Each names an element; `execute` looks for it on the
// robot's current screen and changes nothing. A missing element is a SearchObjectError.
namespace tarvik {

inline const Color DEFAULT_COLOR{0, 0, 0};

struct ActiveElement
{
    static const RecordType& record_type();
};

struct BaseMaskElement : ActiveElement
{
    static const RecordType& record_type();
};

// An element, or with `inverted` everything but it.
struct Mask : BaseMaskElement
{
    Required<SearchTarget> element;
    Color color = DEFAULT_COLOR;
    std::string mask_group_name = "__default_group";
    bool inverted = false;

    std::vector<ScreenMask> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// An element and all that lies between it and some edges of the display.
struct MaskByDisplay : BaseMaskElement
{
    Required<SearchTarget> element;
    Color color = DEFAULT_COLOR;
    std::string mask_group_name = "__default_group";
    bool include_object = true;
    bool to_top = false;
    bool to_right = false;
    bool to_bottom = false;
    bool to_left = false;

    std::vector<ScreenMask> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct MaskWindowsTaskbar : BaseMaskElement
{
    Color color = DEFAULT_COLOR;
    std::string mask_group_name = "__windows_taskbar";
    std::string position = "bottom"; // or "top", "left", "right"
    int size_pixels = 40;

    std::vector<ScreenMask> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

using MaskElement = std::variant<Mask, MaskByDisplay, MaskWindowsTaskbar>;

struct BaseWorkingAreaElement : ActiveElement
{
    static const RecordType& record_type();
};

struct WorkingArea : BaseWorkingAreaElement
{
    std::optional<SearchTarget> element; // nothing = the whole screen
    bool check_stability_outside = false;

    std::optional<BoundBox> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// The cell of a table: as high as the cell of an element in its row, as wide as that of one in its column.
struct WorkingAreaByGrid : BaseWorkingAreaElement
{
    Required<SearchTarget> row_area;
    Required<SearchTarget> column_area;
    bool check_stability_outside = false;
    int max_width = 0; // pixels; 0 = without limit
    int max_height = 0;

    std::optional<BoundBox> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// Where all elements overlap; WorkingAreaError when they don't.
struct WorkingAreaAsIntersection : BaseWorkingAreaElement
{
    Required<SearchTarget> first_area;
    Required<SearchTarget> second_area;
    AnyNumber<SearchTarget> extra_areas;
    bool check_stability_outside = false;

    std::optional<BoundBox> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

using WorkingAreaElement = std::variant<WorkingArea, WorkingAreaByGrid, WorkingAreaAsIntersection>;

}
