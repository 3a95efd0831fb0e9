#include "tarvik/lookup/positional_areas.h"

#include "tarvik/logging/image.h"
#include "tarvik/lookup/search_hints.h"
#include "tarvik/lookup/table_headings.h"
#include "tarvik/runner/working_area.h"
#include "tarvik/search/errors.h"
#include "tarvik/search/objects.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

namespace tarvik {

namespace {

using Boxes = std::vector<BoundBox>;

constexpr int REACH_INTO_REFERENCE = 10; // pixels; recognised edges are not exact
constexpr double MOST_WIDTH_OFF_ANCHOR = 0.01;
constexpr double MOST_WIDTH_OFF_COLUMN = 0.008;

// The side of the screen in which the element stands. Beyond the edges of the screen it is one pixel wide.
Area side_of(const BoundBox& reference, SearchObjectType side, const UiSize& screen)
{
    Point center = reference.center_point();
    switch (side) {
    case SearchObjectType::ABOVE_ELEMENT:
        return {0, 0, screen.width, std::clamp(center.y, 1, screen.height)};
    case SearchObjectType::BELOW_ELEMENT:
        return {0, std::clamp(center.y, 0, screen.height - 1), screen.width, screen.height};
    case SearchObjectType::ON_THE_LEFT_ELEMENT:
        return {0, 0, std::clamp(reference.x_min + REACH_INTO_REFERENCE, 1, screen.width), screen.height};
    case SearchObjectType::ON_THE_RIGHT_ELEMENT:
        return {std::clamp(reference.x_max - REACH_INTO_REFERENCE, 0, screen.width - 1), 0, screen.width,
                screen.height};
    default:
        throw ValueError("Invalid type of positional element: '" + printed(side) + "'");
    }
}

bool overlap_by_half(const Area& a, const Area& b)
{
    return 2 * (std::min(a.y_max, b.y_max) - std::max(a.y_min, b.y_min)) >= std::min(a.height(), b.height());
}

// An entry of two lines, such as a name with a role below it, has its buttons in the middle of both.
Boxes between_lines(const Boxes& boxes, const BoundBox& reference, const Boxes& other_lines)
{
    Boxes found;
    const BoundBox* entry = nullptr;
    for (const BoundBox& line : other_lines) {
        const int y = reference.center_point().y, other = line.center_point().y;
        for (const BoundBox& box : boxes) {
            // What hangs down from the line above, as three dots do, belongs to that.
            const bool is_of_line = other < y && overlap_by_half(box, line);
            if (is_of_line || 2 * std::abs(2 * box.center_point().y - y - other) > std::abs(y - other))
                continue;
            if (entry && entry != &line)
                return {};
            entry = &line;
            found.push_back(box);
        }
    }
    return found;
}

// Buttons in a table may stand a little lower than the text of their row. They count only where nothing
// stands right beside the text.
Boxes in_row(Boxes boxes, const BoundBox& reference, const Boxes& other_lines, bool leftwards)
{
    const Boxes all = boxes;
    const int y = reference.center_point().y;
    const auto is_beside = [&](const BoundBox& box) { return box.y_min < y && y < box.y_max; };
    const bool has_any = std::ranges::any_of(
        boxes, [&](const BoundBox& box) { return is_beside(box) && !is_part_of(box, reference); });
    std::erase_if(boxes, [&](const BoundBox& box) {
        return has_any ? !is_beside(box) : !overlap_by_half(box, reference);
    });
    if (std::ranges::all_of(boxes, [&](const BoundBox& box) { return is_part_of(box, reference); }))
        boxes = between_lines(all, reference, other_lines);
    std::ranges::stable_sort(boxes, {}, [&](const BoundBox& box) {
        return leftwards ? -box.center_point().x : box.center_point().x;
    });
    return boxes;
}

Boxes by_distance(Boxes boxes, const BoundBox& reference)
{
    std::ranges::stable_sort(boxes, {}, [&](const BoundBox& box) {
        return box.center_point().distance_to(reference.center_point());
    });
    return boxes;
}

// The point that lines up: on the left edge, in the middle or on the right edge.
Point anchor_point(const Area& area, TableAnchor alignment)
{
    if (has(alignment, TableAnchor::LEFT))
        return area.center_left_point();
    if (has(alignment, TableAnchor::MIDDLE))
        return area.center_point();
    if (has(alignment, TableAnchor::RIGHT))
        return area.center_right_point();
    throw ValueError("Invalid type of column_alignment: '" + printed(alignment) + "'");
}

struct Measured
{
    int distance;
    BoundBox box;
};

// Not only what lines up with the reference exactly: the column that comes nearest to that.
Boxes in_column(const Boxes& boxes, const Area& reference, TableAnchor alignment, bool upwards,
                int screen_width)
{
    if (boxes.empty())
        return {};
    Point anchor = anchor_point(reference, alignment);
    std::vector<Measured> measured;
    for (const BoundBox& box : boxes) {
        Point point = anchor_point(box, alignment);
        measured.push_back(
            {has(alignment, TableAnchor::DISTANCE) ? point.distance_to(anchor) : std::abs(point.x - anchor.x),
             box});
    }
    std::ranges::stable_sort(measured, {}, &Measured::distance);
    int nearest = measured.front().distance;
    if (has(alignment, TableAnchor::THRESHOLD))
        std::erase_if(measured, [&](const Measured& one) {
            return double(one.distance) / screen_width >= MOST_WIDTH_OFF_ANCHOR;
        });

    Boxes column;
    if (has(alignment, TableAnchor::DISTANCE) && !measured.empty()) {
        for (Measured& one : measured)
            column.push_back(std::move(one.box));
        BoundBox first = std::move(column.front());
        column.erase(column.begin());
        column = in_column(column, first, alignment & ~TableAnchor::DISTANCE, upwards, screen_width);
        column.insert(column.begin(), std::move(first));
        return column;
    }
    for (Measured& one : measured)
        if (one.distance - nearest < MOST_WIDTH_OFF_COLUMN * screen_width)
            column.push_back(std::move(one.box));
    std::ranges::stable_sort(column, {},
                             [&](const BoundBox& box) { return upwards ? -box.y_min : box.y_min; });
    return column;
}

bool is_below_heading(const BoundBox& box, const Area& heading, const Boxes& row)
{
    if (box.x_min < heading.x_max && box.x_max > heading.x_min)
        return true;
    // A number at the right end of its cell ends before the next heading begins.
    const BoundBox* next = nullptr;
    for (const BoundBox& other : row)
        if (other.x_min >= heading.x_max && (!next || other.x_min < next->x_min))
            next = &other;
    return is_number(box.text) && !row.empty() && box.x_min >= heading.x_max &&
           (!next || box.x_max <= next->x_min);
}

// Numbers line up at their right ends, whatever their heading does. So their column is that of the one next
// to the reference. Nothing where there is no number.
Boxes in_column_of_numbers(Boxes boxes, const BoundBox& reference, const Boxes& row, bool upwards,
                           int screen_width)
{
    std::ranges::stable_sort(boxes, {},
                             [&](const BoundBox& box) { return upwards ? -box.y_min : box.y_min; });
    const BoundBox* number = &reference;
    if (!is_number(reference.text)) {
        auto nearest = std::ranges::find_if(boxes, [&](const BoundBox& box) {
            return !is_part_of(box, reference) && is_below_heading(box, reference, row);
        });
        if (nearest == boxes.end() || !is_number(nearest->text))
            return {};
        number = &*nearest;
    }
    Boxes column;
    for (const BoundBox& box : boxes)
        if (int off = std::min(std::abs(box.x_max - number->x_max), std::abs(box.x_min - number->x_min));
            off < MOST_WIDTH_OFF_COLUMN * screen_width)
            column.push_back(box);
    return column;
}

// Below or above another text of the row, and not of the reference, or far to the side of both.
bool is_in_other_column(const BoundBox& box, const BoundBox& reference, const Boxes& row, int farthest)
{
    if (std::max(box.x_min - reference.x_max, reference.x_min - box.x_max) > farthest)
        return true;
    auto share_column = [&](const BoundBox& other) {
        return box.x_min < other.x_max && other.x_min < box.x_max;
    };
    return !share_column(reference) && std::ranges::any_of(row, share_column);
}

// A heading often stands in the middle of its column, and something else farther down begins below it by
// chance. Then the cell right below it, between the headings beside it, stands for the whole column. Null
// where something right below lines up with the heading itself.
const BoundBox* first_cell(const Boxes& boxes, const BoundBox& heading, const Boxes& row, int screen_width)
{
    constexpr int FAR = 3; // in heights of the heading
    // A short cell may end just beside its heading.
    const int begin = heading.x_min - heading.width() / 2, end = heading.x_max + heading.width() / 2;
    int left = 0, right = std::numeric_limits<int>::max();
    for (const BoundBox& other : row)
        if (other.x_max <= heading.x_min)
            left = std::max(left, other.x_max);
        else if (other.x_min >= heading.x_max)
            right = std::min(right, other.x_min);
    const BoundBox* first = nullptr;
    for (const BoundBox& box : boxes) {
        const int gap = box.y_min - heading.y_max;
        if (row.empty() || is_part_of(box, heading) || gap < 0 || gap >= FAR * heading.height())
            continue;
        if (std::abs(box.x_min - heading.x_min) < MOST_WIDTH_OFF_COLUMN * screen_width)
            return nullptr;
        if (begin < box.x_max && box.x_min < end && box.x_min > left && box.x_max < right &&
            (!first || box.y_min < first->y_min))
            first = &box;
    }
    return first;
}

// Its caption tells which one is meant, so it may stand at the other end of a dialog.
bool has_caption(const SearchTarget& searched)
{
    auto* button = dynamic_cast<const Button*>(searched.object().get());
    return button && !button->text.empty();
}

Boxes aligned(Boxes boxes, const PositionalSearchObject& object, const BoundBox& reference,
              const Boxes& texts, int screen_width)
{
    switch (object.element_type) {
    case SearchObjectType::ON_THE_LEFT_ELEMENT:
    case SearchObjectType::ON_THE_RIGHT_ELEMENT:
        return in_row(std::move(boxes), reference, texts,
                      object.element_type == SearchObjectType::ON_THE_LEFT_ELEMENT);
    case SearchObjectType::ABOVE_ELEMENT:
    case SearchObjectType::BELOW_ELEMENT: {
        const TableAnchor alignment = dynamic_cast<const AboveOrBelowBase&>(object).column_alignment;
        const bool upwards = object.element_type == SearchObjectType::ABOVE_ELEMENT;
        if (alignment == TableAnchor::LEFT) {
            if (Boxes numbers = in_column_of_numbers(boxes, reference, texts, upwards, screen_width);
                !numbers.empty())
                return numbers;
            const int farthest = has_caption(object.object_to_find) ? screen_width : screen_width / 8;
            std::erase_if(boxes, [&](const BoundBox& box) {
                return is_in_other_column(box, reference, texts, farthest);
            });
            if (auto* cell = upwards ? nullptr : first_cell(boxes, reference, texts, screen_width))
                return in_column(boxes, *cell, alignment, upwards, screen_width);
        }
        return in_column(boxes, reference, alignment, upwards, screen_width);
    }
    case SearchObjectType::CLOSEST_ELEMENT:
        return by_distance(std::move(boxes), reference);
    default:
        throw TypeError("Invalid class of positional element: '" + printed(object.element_type) + "'");
    }
}

// As if the page lay straight.
Boxes aligned(const Boxes& boxes, const PositionalSearchObject& object, const BoundBox& reference,
              const Boxes& texts, int screen_width, const Tilt& tilt)
{
    if (tilt.angle == 0)
        return aligned(boxes, object, reference, texts, screen_width);
    Boxes found;
    for (const BoundBox& level :
         aligned(tilt.undone(boxes), object, tilt.undone(reference), tilt.undone(texts), screen_width))
        found.push_back(*std::ranges::find(boxes, level.identifier, &BoundBox::identifier));
    return found;
}

}

PositionalArea PositionalSearchObjectService::setup_working_area_by_reference_box(
    const Screen& screen, const std::shared_ptr<const PositionalSearchObject>& object,
    const Boxes& reference_boxes, const std::optional<BoundBox>& working_area) const
{
    if (reference_boxes.empty())
        throw ReferenceElementError({}, object, screen);
    if (reference_boxes.size() > 1)
        refuse_many(logger(), object->reference, reference_boxes, screen);
    const BoundBox& reference = reference_boxes.front();
    if (object->element_type == SearchObjectType::CLOSEST_ELEMENT)
        return {working_area, reference};

    Area side = side_of(reference, object->element_type, {screen.width(), screen.height()});
    if (working_area) {
        auto common = side.overlap(*working_area);
        if (!common) {
            logger().debug(
                "invalid intersection of working areas",
                {.image = logging::Image(screen).draw_boxes(
                     {BoundBox::from_area(side, TarvikCoreElementLabels::WORKING_AREA), *working_area})});
            throw WorkingAreaError({}, {side, *working_area});
        }
        side = *common;
    }
    return {BoundBox::from_area(side, TarvikCoreElementLabels::WORKING_AREA), reference};
}

Boxes PositionalSearchObjectService::process_positional_object(
    const Screen& screen, const std::shared_ptr<const PositionalSearchObject>& object,
    const BoundBox& reference, const Candidates& candidates, const Boxes& texts, const Tilt& tilt) const
{
    while (auto boxes = candidates()) {
        if (object->same_alignment) {
            if (logger().is_enabled_for(log_level::DEBUG))
                logger().debug("elements to process for same_alignment",
                               {.image = logging::Image(screen).draw_boxes(*boxes)});
            boxes = aligned(*boxes, *object, reference, texts, screen.width(), tilt);
            std::erase_if(*boxes, [&](const BoundBox& box) { return is_part_of(box, reference); });
        }
        if (!boxes->empty())
            return select_element_by_element_index(object, std::move(*boxes), object->element_index, screen);
    }
    return {};
}

}
