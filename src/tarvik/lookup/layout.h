#pragma once

#include "tarvik/constants/ui.h"
#include "tarvik/geometry/bound_box.h"

#include <vector>

// Yes-or-no questions about where elements stand. Tolerances and distances are pixels. A question that makes
// no sense, such as the alignment of no elements, throws ValueError.
namespace tarvik {

// Lists of boxes do as well.
struct Areas : std::vector<Area>
{
    using std::vector<Area>::vector;
    Areas(const std::vector<Area>& areas) : vector(areas) {}
    Areas(const std::vector<BoundBox>& boxes) : vector(boxes.begin(), boxes.end()) {}
};

struct Margins
{
    int top = 0, bottom = 0, left = 0, right = 0;
};

// Strictly inside means without touching an edge.
bool is_inside(const Area& element, const Area& container, bool strict = false);
bool are_inside(const Areas& elements, const Area& container, bool strict = false);
bool is_inside_with_margins(const Area& element, const Area& container, const Margins& margins = {},
                            int tolerance = 4, bool strict = false);

bool is_similar_size(const Area& element, int height, int width, int tolerance = 4);
bool are_similar_size(const Areas& elements, int dx = 4, int dy = 4);
bool has_aspect_ratio(const Area& element, double expected_ratio, double tolerance = 0.05); // width : height

// A column knows no TOP and BOTTOM, a row no LEFT and RIGHT.
bool are_aligned_in_column(const Areas& elements, LayoutAnchor anchor = LayoutAnchor::BOTH,
                           int tolerance = 1);
bool are_aligned_in_row(const Areas& elements, LayoutAnchor anchor = LayoutAnchor::BOTH, int tolerance = 1);

// Exactly so many rows with at most `dy` pixels between them. Elements whose centres are at most `tolerance`
// below that of the first one in a row belong to that row.
bool are_spaced_in_rows(const Areas& elements, int num_rows, int dy, int tolerance);
bool are_spaced_in_columns(const Areas& elements, int num_columns, int dx, int tolerance);
bool are_spaced_in_grid(const Areas& elements, int number_of_rows, int number_of_columns, int dx, int dy,
                        int tolerance = 0);

bool is_lefter(const Area& element, const Area& other,
               LayoutComparisonMode comparison_mode = LayoutComparisonMode::WHOLE);
bool is_righter(const Area& element, const Area& other,
                LayoutComparisonMode comparison_mode = LayoutComparisonMode::WHOLE);
bool is_above(const Area& element, const Area& other,
              LayoutComparisonMode comparison_mode = LayoutComparisonMode::WHOLE);
bool is_below(const Area& element, const Area& other,
              LayoutComparisonMode comparison_mode = LayoutComparisonMode::WHOLE);

// Between the centres, or between the nearest opposite edges: two boxes side by side are as far apart in y as
// they are high.
bool are_within_distance(const Area& first, const Area& second, int dx, int dy,
                         LayoutComparisonMode comparison_mode = LayoutComparisonMode::EXTREME);

bool are_intersecting(const Areas& elements, bool strict); // any two of them; touching counts unless strict

}
