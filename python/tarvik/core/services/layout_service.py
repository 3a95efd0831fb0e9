"""Yes-or-no questions about where elements stand. The robots' checks ask them."""

from tarvik._core.layout import (
    are_aligned_in_column, are_aligned_in_row, are_inside, are_intersecting, are_similar_size, are_spaced_in_columns,
    are_spaced_in_grid, are_spaced_in_rows, are_within_distance, has_aspect_ratio, is_above, is_below, is_inside,
    is_inside_with_margins, is_lefter, is_righter, is_similar_size,
)
