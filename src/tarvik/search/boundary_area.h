#pragma once

#include "tarvik/search/search_object.h"

#include <optional>

namespace tarvik {

// The rectangle that two elements span. In place of one of them a corner of the screen may stand.
struct BoundaryArea : SearchObject
{
    std::optional<SearchTarget> f_boundary, s_boundary;
    BoundaryType b_type; // as given, with the screen's edges in place of a missing boundary

    // Throws ValueError without any boundary, and for options that exclude each other.
    explicit BoundaryArea(std::optional<SearchTarget> first_boundary = {},
                          std::optional<SearchTarget> second_boundary = {},
                          BoundaryType boundary_type = BoundaryType::DEFAULT);

    // The area between the boundaries where they were found on a screen. Throws ValueError when one of them
    // cannot be left out because they overlap, or when nothing remains.
    BoundBox calc_working_area(const std::optional<Area>& first, const std::optional<Area>& second,
                               const UiSize& display_size) const;

    // <BoundaryArea f_bound=... s_bound=None type=BoundaryType.DEFAULT/>
    std::string text_form() const override;
    TARVIK_EQUAL_BY(BoundaryArea, f_boundary, s_boundary, b_type)
};

}
