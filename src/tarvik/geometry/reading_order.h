#pragma once

#include "tarvik/geometry/area.h"

#include <cstdlib>
#include <functional>
#include <type_traits>
#include <vector>

namespace tarvik {

// Areas whose tops are at most this far apart stand on one line.
constexpr int SAME_LINE_TOLERANCE = 5;

// Left to right on one line, else top to bottom. Because of the tolerance this is no strict weak ordering:
// sort with in_reading_order, never with std::sort, which may run out of its range.
inline bool reads_before(const Area& a, const Area& b)
{
    if (std::abs(a.y_min - b.y_min) > SAME_LINE_TOLERANCE)
        return a.y_min < b.y_min;
    return a.x_min != b.x_min ? a.x_min < b.x_min : a.x_max < b.x_max;
}

// The positions of the areas in reading order. Stable, and what is in order already stays as it is.
std::vector<std::size_t> reading_order(const std::vector<const Area*>& areas);

// Sorts areas, boxes, or anything else of which `area_of` gives the area.
template <class T, class AreaOf = std::identity>
std::vector<T> in_reading_order(std::vector<T> items, AreaOf area_of = {})
{
    static_assert(std::is_reference_v<std::invoke_result_t<AreaOf, const T&>>, "areas are not copied");
    std::vector<const Area*> areas;
    areas.reserve(items.size());
    for (const T& item : items)
        areas.push_back(&std::invoke(area_of, item));

    std::vector<T> sorted;
    sorted.reserve(items.size());
    for (std::size_t position : reading_order(areas))
        sorted.push_back(std::move(items[position]));
    return sorted;
}

}
