#include "tarvik/search/boundary_area.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/printed.h"
#include "tarvik/logging/logger.h"
#include "tarvik/search/forms.h"

#include <algorithm>

namespace tarvik {

using enum BoundaryType;

namespace {

// Where a box lies along one axis, seen from the other box: nearer to the start, to the end, or neither.
enum class Side
{
    START,
    END,
    NEITHER,
};

struct Location
{
    Side x, y;
};

Side side_of(int min, int max, int other_min, int other_max)
{
    if (min <= other_min && max <= other_max)
        return Side::START;
    return min >= other_min && max >= other_max ? Side::END : Side::NEITHER;
}

Location location_of(const Area& box, const Area& other)
{
    return {side_of(box.x_min, box.x_max, other.x_min, other.x_max),
            side_of(box.y_min, box.y_max, other.y_min, other.y_max)};
}

// Not the same as the location of the other box: of two boxes with equal edges both lie at the start.
Location opposite(Location location)
{
    auto turned = [](Side side) {
        return side == Side::START ? Side::END : side == Side::END ? Side::START : side;
    };
    return {turned(location.x), turned(location.y)};
}

struct Exclusion
{
    bool width, height;
};

// The corner of the area that one of its boundaries gives.
Point corner(const Area& box, const Area& other, Location location, Exclusion exclude, bool is_first)
{
    bool apart_in_x = location.x != Side::NEITHER, apart_in_y = location.y != Side::NEITHER;
    if ((exclude.width || exclude.height) && !(exclude.width && apart_in_x) &&
        !(exclude.height && apart_in_y))
        throw ValueError("Cannot exclude area of overlapping boxes");

    bool at_end =
        location.x == Side::END || location.y == Side::END || (!apart_in_x && !apart_in_y && !is_first);
    auto coordinate = [at_end](Side side, bool excluded, std::pair<int, int> own, std::pair<int, int> other) {
        if (side == Side::NEITHER)
            return at_end ? std::max(own.second, other.second) : std::min(own.first, other.first);
        return (side == Side::START) == excluded ? own.second : own.first;
    };
    return {coordinate(location.x, exclude.width, {box.x_min, box.x_max}, {other.x_min, other.x_max}),
            coordinate(location.y, exclude.height, {box.y_min, box.y_max}, {other.y_min, other.y_max})};
}

BoundaryType completed(BoundaryType type, bool has_first, bool has_second)
{
    Logger& logger = get_logger("core.search_objects.BoundaryArea");
    if (!has_first && !has_second)
        throw ValueError("At least one boundary must be set!");
    if (!has_first) {
        logger.warning("First boundary isn't set using TOP-LEFT point of the display");
        type = (type & ~EXCLUDE_FIRST) | TOP_LEFT_CORNER;
    }
    if (!has_second) {
        logger.warning("Second boundary isn't set using BOTTOM-RIGHT point of the display");
        type = (type & ~EXCLUDE_SECOND) | BOTTOM_RIGHT_CORNER;
    }
    is_valid(type, true);
    return type;
}

}

BoundaryArea::BoundaryArea(std::optional<SearchTarget> first_boundary,
                           std::optional<SearchTarget> second_boundary, BoundaryType boundary_type)
    : SearchObject(SearchObjectType::BOUNDARY_OBJECT), f_boundary(std::move(first_boundary)),
      s_boundary(std::move(second_boundary)),
      b_type(completed(boundary_type, f_boundary.has_value(), s_boundary.has_value()))
{
}

BoundBox BoundaryArea::calc_working_area(const std::optional<Area>& first, const std::optional<Area>& second,
                                         const UiSize& display_size) const
{
    Location of_first = first && second ? location_of(*first, *second) : Location{Side::START, Side::START};
    Point from{0, 0}, to{display_size.width, display_size.height};
    if (first)
        from = corner(*first, second.value_or(*first), of_first,
                      {has(b_type, EXCLUDE_FIRST_WIDTH), has(b_type, EXCLUDE_FIRST_HEIGHT)}, true);
    if (second)
        to = corner(*second, first.value_or(*second), opposite(of_first),
                    {has(b_type, EXCLUDE_SECOND_WIDTH), has(b_type, EXCLUDE_SECOND_HEIGHT)}, false);

    auto spanned = Area::from_points(from, to);
    return {has(b_type, LEFT_EDGE) ? 0 : spanned.x_min, has(b_type, TOP_EDGE) ? 0 : spanned.y_min,
            has(b_type, RIGHT_EDGE) ? display_size.width : spanned.x_max,
            has(b_type, BOTTOM_EDGE) ? display_size.height : spanned.y_max,
            TarvikCoreElementLabels::ENCLOSING_AREA};
}

std::string BoundaryArea::text_form() const
{
    return "<" + kind_name() + " f_bound=" + printed(f_boundary) + " s_bound=" + printed(s_boundary) +
           " type=" + printed(b_type) + "/>";
}

}
