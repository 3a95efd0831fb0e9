#include "tarvik/lookup/layout.h"

#include "tarvik/base/errors.h"

#include <algorithm>
#include <cstdlib>
#include <fmt/format.h>
#include <ranges>

namespace tarvik {

namespace {

using Coordinate = int (*)(const Area&);

constexpr Coordinate LEFT = [](const Area& area) { return area.x_min; };
constexpr Coordinate RIGHT = [](const Area& area) { return area.x_max; };
constexpr Coordinate TOP = [](const Area& area) { return area.y_min; };
constexpr Coordinate BOTTOM = [](const Area& area) { return area.y_max; };
constexpr Coordinate CENTER_X = [](const Area& area) { return area.center_point().x; };
constexpr Coordinate CENTER_Y = [](const Area& area) { return area.center_point().y; };
constexpr Coordinate WIDTH = [](const Area& area) { return area.width(); };
constexpr Coordinate HEIGHT = [](const Area& area) { return area.height(); };

void require(bool condition, std::string message)
{
    if (!condition)
        throw ValueError(std::move(message));
}

int spread(const Areas& elements, Coordinate coordinate)
{
    require(!elements.empty(), "There are no elements to compare");
    auto [least, most] = std::ranges::minmax(elements | std::views::transform(coordinate));
    return most - least;
}

[[noreturn]] void refuse(LayoutAnchor anchor)
{
    throw ValueError("Invalid alignment mode: '" + printed(anchor) + "'");
}

[[noreturn]] void refuse(LayoutComparisonMode mode)
{
    throw ValueError("Invalid comparison mode: '" + printed(mode) + "'");
}

struct Line
{
    int center;     // of its first element
    int first_end;  // the smallest far edge of its elements
    int last_start; // the largest near edge
};

// The rows of the elements, or their columns.
std::vector<Line> lines_of(Areas elements, Coordinate start, Coordinate center, Coordinate end, int tolerance)
{
    std::ranges::stable_sort(elements, {}, center);
    std::vector<Line> lines;
    for (const Area& element : elements) {
        if (lines.empty() || center(element) - lines.back().center > tolerance) {
            lines.push_back({center(element), end(element), start(element)});
        } else {
            lines.back().first_end = std::min(lines.back().first_end, end(element));
            lines.back().last_start = std::max(lines.back().last_start, start(element));
        }
    }
    return lines;
}

// The widest gap counts, between any element of one line and any of the next.
bool are_spaced(const std::vector<Line>& lines, int count, int most)
{
    return std::cmp_equal(lines.size(), count) &&
           std::ranges::adjacent_find(lines, [&](const Line& line, const Line& next) {
               return next.last_start - line.first_end > most;
           }) == lines.end();
}

// `start` is the element's edge that comes first in the direction of comparison, `end` the other one.
bool comes_before(int start, int center, int end, int other_start, int other_center,
                  LayoutComparisonMode comparison_mode)
{
    switch (comparison_mode) {
    case LayoutComparisonMode::WHOLE:
        return end < other_start;
    case LayoutComparisonMode::CENTER:
        return center < other_center;
    case LayoutComparisonMode::EXTREME:
        return start < other_start;
    }
    refuse(comparison_mode);
}

}

bool is_inside(const Area& element, const Area& container, bool strict)
{
    return element.is_inside(container, strict);
}

bool are_inside(const Areas& elements, const Area& container, bool strict)
{
    return std::ranges::all_of(elements,
                               [&](const Area& element) { return element.is_inside(container, strict); });
}

bool is_inside_with_margins(const Area& element, const Area& container, const Margins& margins, int tolerance,
                            bool strict)
{
    Area inner(container.x_min + margins.left - tolerance, container.y_min + margins.top - tolerance,
               container.x_max - margins.right + tolerance, container.y_max - margins.bottom + tolerance);
    return element.is_inside(inner, strict);
}

bool is_similar_size(const Area& element, int height, int width, int tolerance)
{
    return std::abs(element.width() - width) <= tolerance && std::abs(element.height() - height) <= tolerance;
}

bool are_similar_size(const Areas& elements, int dx, int dy)
{
    return spread(elements, HEIGHT) <= dy && spread(elements, WIDTH) <= dx;
}

bool has_aspect_ratio(const Area& element, double expected_ratio, double tolerance)
{
    require(expected_ratio != 0, "Ratio equals 0");
    require(tolerance >= 0, "Impossible must larger than 0");
    double ratio = double(element.width()) / element.height();
    return expected_ratio * (1 - tolerance) <= ratio && ratio <= expected_ratio * (1 + tolerance);
}

bool are_aligned_in_column(const Areas& elements, LayoutAnchor anchor, int tolerance)
{
    switch (anchor) {
    case LayoutAnchor::LEFT:
        return spread(elements, LEFT) <= tolerance;
    case LayoutAnchor::MIDDLE:
        return spread(elements, CENTER_X) <= tolerance;
    case LayoutAnchor::RIGHT:
        return spread(elements, RIGHT) <= tolerance;
    case LayoutAnchor::BOTH:
        return spread(elements, LEFT) <= tolerance && spread(elements, RIGHT) <= tolerance;
    default:
        refuse(anchor);
    }
}

bool are_aligned_in_row(const Areas& elements, LayoutAnchor anchor, int tolerance)
{
    switch (anchor) {
    case LayoutAnchor::TOP:
        return spread(elements, TOP) <= tolerance;
    case LayoutAnchor::MIDDLE:
        return spread(elements, CENTER_Y) <= tolerance;
    case LayoutAnchor::BOTTOM:
        return spread(elements, BOTTOM) <= tolerance;
    case LayoutAnchor::BOTH:
        return spread(elements, TOP) <= tolerance && spread(elements, BOTTOM) <= tolerance;
    default:
        refuse(anchor);
    }
}

bool are_spaced_in_rows(const Areas& elements, int num_rows, int dy, int tolerance)
{
    require(num_rows > 0, fmt::format("Invalid number of rows: '{}', it must be larger than 0", num_rows));
    require(dy >= 0, fmt::format("Invalid maximum empty space between rows: '{}', it must be >= than 0", dy));
    require(tolerance >= 0,
            fmt::format("Invalid maximum difference in y-axis among elements in one row: {}, it must be >= "
                        "than 0",
                        tolerance));
    return are_spaced(lines_of(elements, TOP, CENTER_Y, BOTTOM, tolerance), num_rows, dy);
}

bool are_spaced_in_columns(const Areas& elements, int num_columns, int dx, int tolerance)
{
    require(num_columns > 0,
            fmt::format("Invalid number of columns: '{}', it must be larger than 0", num_columns));
    require(dx >= 0,
            fmt::format("Invalid maximum empty space between columns: '{}', it must be >= than 0", dx));
    require(tolerance >= 0,
            fmt::format("Invalid maximum difference in x-axis among elements in one column: {}, it must be "
                        ">= than 0",
                        tolerance));
    return are_spaced(lines_of(elements, LEFT, CENTER_X, RIGHT, tolerance), num_columns, dx);
}

bool are_spaced_in_grid(const Areas& elements, int number_of_rows, int number_of_columns, int dx, int dy,
                        int tolerance)
{
    return are_spaced_in_rows(elements, number_of_rows, dy, tolerance) &&
           are_spaced_in_columns(elements, number_of_columns, dx, tolerance);
}

bool is_lefter(const Area& element, const Area& other, LayoutComparisonMode comparison_mode)
{
    return comes_before(element.x_min, CENTER_X(element), element.x_max, other.x_min, CENTER_X(other),
                        comparison_mode);
}

// Seen from the other end, right is before left, and below is before above.
bool is_righter(const Area& element, const Area& other, LayoutComparisonMode comparison_mode)
{
    return comes_before(-element.x_max, -CENTER_X(element), -element.x_min, -other.x_max, -CENTER_X(other),
                        comparison_mode);
}

bool is_above(const Area& element, const Area& other, LayoutComparisonMode comparison_mode)
{
    return comes_before(element.y_min, CENTER_Y(element), element.y_max, other.y_min, CENTER_Y(other),
                        comparison_mode);
}

bool is_below(const Area& element, const Area& other, LayoutComparisonMode comparison_mode)
{
    return comes_before(-element.y_max, -CENTER_Y(element), -element.y_min, -other.y_max, -CENTER_Y(other),
                        comparison_mode);
}

bool are_within_distance(const Area& first, const Area& second, int dx, int dy,
                         LayoutComparisonMode comparison_mode)
{
    require(dx >= 0 && dy >= 0,
            fmt::format("Maximal distances must be larger than 0, dx: {}, dy: {}", dx, dy));
    switch (comparison_mode) {
    case LayoutComparisonMode::CENTER:
        return std::abs(CENTER_X(first) - CENTER_X(second)) <= dx &&
               std::abs(CENTER_Y(first) - CENTER_Y(second)) <= dy;
    case LayoutComparisonMode::EXTREME:
        return std::min(std::abs(first.x_max - second.x_min), std::abs(first.x_min - second.x_max)) <= dx &&
               std::min(std::abs(first.y_max - second.y_min), std::abs(first.y_min - second.y_max)) <= dy;
    default:
        refuse(comparison_mode);
    }
}

bool are_intersecting(const Areas& elements, bool strict)
{
    for (auto element = elements.begin(); element != elements.end(); ++element)
        if (std::any_of(elements.begin(), element,
                        [&](const Area& other) { return element->is_intersecting(other, strict); }))
            return true;
    return false;
}

}
