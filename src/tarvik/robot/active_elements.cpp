/*
 * Turns masks and working areas, as scripts describe them, into boxes on the robot's screen. An
 * `execute` runs inside command_wrapper, lets find_boxes look up its elements and goes on with the
 * picture that came back with them, so that boxes, cells and logged images belong together. Masks
 * end in make_masks, which adds colour and group; working areas that name elements end in
 * log_working_area, which logs the result and returns it. The results are only handed back, and
 * applying them is up to the caller. The record_type functions describe the same types to scripts.
 */
#include "tarvik/robot/active_elements.h"

#include "tarvik/image/regions.h"
#include "tarvik/logging/command.h"
#include "tarvik/logging/image.h"
#include "tarvik/robot/find_boxes.h"
#include "tarvik/search/errors.h"

namespace tarvik {

namespace {

TarvikLoggerAdapter logger(const ServiceFactory& services)
{
    return get_logger_advanced("core.active_elements", services.robot_id());
}

// Gives computed boxes the label of a mask. A plain Mask doesn't come through here and returns the
// box just as find_boxes gave it.
BoundBox mask_box(int x_min, int y_min, int x_max, int y_max)
{
    return {x_min, y_min, x_max, y_max, TarvikCoreElementLabels::SCREEN_MASK};
}

// The four strips around an area: above it, left, right and below.
std::vector<BoundBox> corner_masks(const Area& area, const Screen& screen)
{
    int width = screen.width(), height = screen.height();
    // The side strips are only as high as the area, so the corners belong to the top and bottom
    // strips and nothing is covered twice. On a screen of 1000 by 800, an area from (100, 200) to
    // (300, 400) gives (0, 0, 1000, 200), (0, 200, 100, 400), (300, 200, 1000, 400) and (0, 400,
    // 1000, 800). An area at the left edge makes its left strip zero pixels wide.
    return {mask_box(0, 0, width, area.y_min), mask_box(0, area.y_min, area.x_min, area.y_max),
            mask_box(area.x_max, area.y_min, width, area.y_max), mask_box(0, area.y_max, width, height)};
}

// Starts from the element's own borders and moves those with a flag out to the edge of the screen.
// With an element from x = 100 to 300, `to_left` gives 0 to 300.
BoundBox stretched(const MaskByDisplay& mask, const Area& area, const Screen& screen)
{
    int x_min = mask.to_left ? 0 : area.x_min;
    int x_max = mask.to_right ? screen.width() : area.x_max;
    int y_min = mask.to_top ? 0 : area.y_min;
    int y_max = mask.to_bottom ? screen.height() : area.y_max;
    // To leave the element out, an axis with one flag is cut at the element's near edge: `to_left`
    // now gives 0 to 100 instead of 0 to 300. With both flags on an axis there is no single side
    // to cut, so it keeps its full length.
    if (!mask.include_object) {
        if (mask.to_left && !mask.to_right)
            x_max = area.x_min;
        if (mask.to_right && !mask.to_left)
            x_min = area.x_max;
        if (mask.to_top && !mask.to_bottom)
            y_max = area.y_min;
        if (mask.to_bottom && !mask.to_top)
            y_min = area.y_max;
    }
    return mask_box(x_min, y_min, x_max, y_max);
}

// Takes the boxes as a function, not as a list, so that they are computed inside the `try` below.
// Computed by the caller, a ValidationError from a strip without width or height would escape and
// end the whole command.
template <class MaskElement>
std::vector<ScreenMask> make_masks(const MaskElement& element, const char* title, const Screen& screen,
                                   const std::function<std::vector<BoundBox>()>& boxes,
                                   ServiceFactory& services)
{
    std::vector<ScreenMask> masks;
    try {
        for (const BoundBox& box : boxes())
            masks.push_back({box, element.color, element.mask_group_name});
    } catch (const ValidationError& error) { // the element touches the edge of the screen
        logger(services).warning("No masks are applied: " + error.message());
        // All or nothing: after an error the caller gets an empty list and no exception, so an
        // empty result has to be expected.
        return {};
    }
    std::vector<BoundBox> drawn;
    for (const ScreenMask& mask : masks)
        drawn.push_back(mask.box);
    logger(services).debug(title, {.image = logging::Image(screen).draw_boxes(drawn, false)});
    return masks;
}

struct Range
{
    int min, max;
    int length() const { return max - min; }
};

// The extent of a table's cell on one axis, at most `limit` long around the middle of the element in it.
Range cell_range(const Range& element, const Range& filled, int limit)
{
    // Whole-number halves keep the result within the limit: a limit of 25 reaches 12 pixels to
    // both sides and gives 24.
    int middle = element.min + element.length() / 2;
    Range around_middle{middle - limit / 2, middle + limit / 2};
    // Near a border of the cell the range is shifted, not clipped, so it keeps the length of the
    // limit. In a cell from 100 to 500 with limit 100, an element from 120 to 160 has its middle
    // at 140; 90 to 190 would leave the cell, so the result is 100 to 200.
    if (limit > 0 && filled.length() > limit) {
        if (around_middle.min < filled.min)
            return {filled.min, filled.min + limit};
        if (around_middle.max > filled.max)
            return {filled.max - limit, filled.max};
        return around_middle;
    }
    // A fill shorter than the element can't be the cell around it, so the element's own extent
    // counts, still subject to the limit. For an element from 100 to 180 and a fill from 130 to
    // 150, the result is 100 to 180, or 115 to 165 with limit 50.
    if (filled.length() < element.length())
        return limit > 0 && element.length() > limit ? around_middle : element;
    return filled;
}

// Returns the area it was given, so that callers can end with this call. `drawn` is a copy, to
// which the area is added last; the caller's list stays as it was.
BoundBox log_working_area(const BoundBox& area, const char* title, const Screen& screen,
                          std::vector<BoundBox> drawn, bool draw_text, ServiceFactory& services)
{
    logger(services).info("Working area " + area.text_form());
    drawn.push_back(area);
    logger(services).info(title, {.image = logging::Image(screen).draw_boxes(std::move(drawn), draw_text)});
    return area;
}

}

std::vector<ScreenMask> Mask::execute(ServiceFactory& services) const
{
    return command_wrapper(logger(services), "Mask", [&] {
        FoundTargets found = find_boxes(services, {element});
        // One element is looked up, so its box is the first. The lambda refers to `found` and must
        // not outlive this block; make_masks calls it before returning.
        auto boxes = [&] { return inverted ? corner_masks(found.boxes[0], found.screen) : found.boxes; };
        return make_masks(*this, "[result] mask", found.screen, boxes, services);
    });
}

std::vector<ScreenMask> MaskByDisplay::execute(ServiceFactory& services) const
{
    return command_wrapper(logger(services), "MaskByDisplay", [&] {
        FoundTargets found = find_boxes(services, {element});
        // With all four flags and no object, stretched would find no axis to cut and cover the
        // whole screen, element included. The four strips leave the element free.
        bool only_around = to_top && to_right && to_bottom && to_left && !include_object;
        auto boxes = [&] {
            return only_around ? corner_masks(found.boxes[0], found.screen)
                               : std::vector{stretched(*this, found.boxes[0], found.screen)};
        };
        return make_masks(*this, "[result] mask_by_display", found.screen, boxes, services);
    });
}

std::vector<ScreenMask> MaskWindowsTaskbar::execute(ServiceFactory& services) const
{
    return command_wrapper(logger(services), "MaskWindowsTaskbar", [&] {
        Screen screen = services.image_collector_service()->get_current_screen();
        int width = screen.width(), height = screen.height();
        // On a screen of 1920 by 1080 with the default 40 pixels, "bottom" gives (0, 1040, 1920,
        // 1080). The names are compared exactly, so "Bottom" ends in the ValueError.
        auto strip = [&]() -> Area {
            if (position == "top")
                return {0, 0, width, size_pixels};
            if (position == "bottom")
                return {0, height - size_pixels, width, height};
            if (position == "left")
                return {0, 0, size_pixels, height};
            if (position == "right")
                return {width - size_pixels, 0, width, height};
            throw ValueError("Invalid type of position argument - '" + position + "'");
        };
        // The strip takes the same way as an element from a script, through find_boxes and
        // make_masks, and the command of Mask runs nested in this one.
        return Mask{.element = strip(), .color = color, .mask_group_name = mask_group_name}.execute(services);
    });
}

std::optional<BoundBox> WorkingArea::execute(ServiceFactory& services) const
{
    return command_wrapper(logger(services), "WorkingArea", [&]() -> std::optional<BoundBox> {
        // Without an element there is nothing to look up: the empty result stands for the whole
        // screen, and no area is logged.
        if (!element)
            return {};
        FoundTargets found = find_boxes(services, {*element});
        BoundBox area = found.boxes[0];
        area.label = TarvikCoreElementLabels::WORKING_AREA;
        return log_working_area(area, "set_working_area", found.screen, {}, false, services);
    });
}

std::optional<BoundBox> WorkingAreaByGrid::execute(ServiceFactory& services) const
{
    return command_wrapper(logger(services), "WorkingAreaByGrid", [&] {
        // The boxes are read back in the order of the targets, row first; swapping them here would
        // swap height and width below.
        FoundTargets found = find_boxes(services, {row_area, column_area});
        const BoundBox &row = found.boxes[0], &column = found.boxes[1];
        BoundBox row_cell = find_by_floodfill(found.screen.image(), row);
        BoundBox column_cell = find_by_floodfill(found.screen.image(), column);
        // Of the row's cell only the height is used, of the column's only the width. Without
        // limits, a row cell from y = 200 to 230 and a column cell from x = 400 to 520 meet in
        // (400, 200, 520, 230).
        Range y = cell_range({row.y_min, row.y_max}, {row_cell.y_min, row_cell.y_max}, max_height);
        Range x = cell_range({column.x_min, column.x_max}, {column_cell.x_min, column_cell.x_max}, max_width);
        BoundBox area(x.min, y.min, x.max, y.max, TarvikCoreElementLabels::WORKING_AREA);
        return std::optional(
            log_working_area(area, "set_working_area_by_grid", found.screen, found.boxes, true, services));
    });
}

std::optional<BoundBox> WorkingAreaAsIntersection::execute(ServiceFactory& services) const
{
    return command_wrapper(logger(services), "WorkingAreaAsIntersection", [&] {
        std::vector<SearchTarget> elements{first_area, second_area};
        elements.insert(elements.end(), extra_areas.begin(), extra_areas.end());
        FoundTargets found = find_boxes(services, elements);
        // Two areas are required, so there is a first box to start from. The loop meets it again,
        // which changes nothing. Along x, boxes from 0 to 100, 50 to 150 and 80 to 200 shrink the
        // range to 50 to 100, then 80 to 100; once nothing is left, it stays empty.
        std::optional<Area> common = found.boxes[0];
        for (const BoundBox& box : found.boxes)
            common = common ? common->overlap(box) : common;
        if (!common) {
            logger(services).debug("Invalid set_working_area_as_intersection",
                                   {.image = logging::Image(found.screen).draw_boxes(found.boxes)});
            // The error carries the boxes of all the elements, and the picture is logged first
            // because the throw ends the command.
            throw WorkingAreaError("", {found.boxes.begin(), found.boxes.end()});
        }
        auto area = BoundBox::from_area(*common, TarvikCoreElementLabels::WORKING_AREA);
        return std::optional(log_working_area(area, "set_working_area_as_intersection", found.screen,
                                              found.boxes, true, services));
    });
}

namespace {

// Shared start of the two base records. `element_type` is computed from the argument and not
// stored in the structs; the lambda copies `type` because it is used after this function has
// returned.
template <class Element>
RecordBuilder<Element> element_record(const char* name, const char* doc, ActiveElementType type)
{
    RecordBuilder<Element> builder(name, doc);
    builder.template base<ActiveElement>().immutable().refuse_unknown().computed(
        "element_type", [type](const Element&) {
            return Value(AnyMember{&enum_type(type), int(type)});
        });
    return builder;
}

}

const RecordType& ActiveElement::record_type()
{
    // Built at the first call and kept, so that later calls return the same object. That matters
    // because target_in tells record types apart by address.
    static const RecordType type =
        RecordBuilder<ActiveElement>("ActiveElement", "What scripts set on a screen.");
    return type;
}

const RecordType& BaseMaskElement::record_type()
{
    static const RecordType type = element_record<BaseMaskElement>("BaseMaskElement", "What a mask covers.",
                                                                   ActiveElementType::SCREEN_MASK);
    return type;
}

const RecordType& Mask::record_type()
{
    // The order of the chain counts: `required()` follows the field it applies to, and the fields
    // after it may be left out and keep their defaults.
    static const RecordType type = RecordBuilder<Mask>("Mask", "Covers an element, or all but it.")
                                       .base<BaseMaskElement>()
                                       .field("element", &Mask::element)
                                       .required()
                                       .fields(TARVIK_MEMBERS(Mask, color, mask_group_name, inverted));
    return type;
}

const RecordType& MaskByDisplay::record_type()
{
    static const RecordType type =
        RecordBuilder<MaskByDisplay>("MaskByDisplay", "Covers an element up to some edges of the screen.")
            .base<BaseMaskElement>()
            .field("element", &MaskByDisplay::element)
            .required()
            .fields(TARVIK_MEMBERS(MaskByDisplay, color, mask_group_name, include_object, to_top, to_right,
                                   to_bottom, to_left));
    return type;
}

const RecordType& MaskWindowsTaskbar::record_type()
{
    static const RecordType type =
        RecordBuilder<MaskWindowsTaskbar>("MaskWindowsTaskbar", "Covers the task bar of Windows.")
            .base<BaseMaskElement>()
            .fields(TARVIK_MEMBERS(MaskWindowsTaskbar, color, mask_group_name, position, size_pixels));
    return type;
}

const RecordType& BaseWorkingAreaElement::record_type()
{
    static const RecordType type = element_record<BaseWorkingAreaElement>(
        "BaseWorkingAreaElement", "Where searches look.", ActiveElementType::WORKING_AREA);
    return type;
}

const RecordType& WorkingArea::record_type()
{
    // No field is required, because leaving out `element` is how a script asks for the whole
    // screen.
    static const RecordType type = RecordBuilder<WorkingArea>("WorkingArea", "The place of an element.")
                                       .base<BaseWorkingAreaElement>()
                                       .fields(TARVIK_MEMBERS(WorkingArea, element, check_stability_outside));
    return type;
}

const RecordType& WorkingAreaByGrid::record_type()
{
    static const RecordType type =
        RecordBuilder<WorkingAreaByGrid>("WorkingAreaByGrid", "The cell where a row and a column meet.")
            .base<BaseWorkingAreaElement>()
            .fields(TARVIK_MEMBERS(WorkingAreaByGrid, row_area, column_area))
            .required()
            .fields(TARVIK_MEMBERS(WorkingAreaByGrid, check_stability_outside, max_width, max_height));
    return type;
}

const RecordType& WorkingAreaAsIntersection::record_type()
{
    static const RecordType type =
        RecordBuilder<WorkingAreaAsIntersection>("WorkingAreaAsIntersection", "Where elements overlap.")
            .base<BaseWorkingAreaElement>()
            .fields(TARVIK_MEMBERS(WorkingAreaAsIntersection, first_area, second_area))
            .required()
            .fields(TARVIK_MEMBERS(WorkingAreaAsIntersection, extra_areas, check_stability_outside));
    return type;
}

}
