/*
 * Pins down the geometry questions asked about areas: size, containment, alignment, spacing,
 * relative position and distance. The functions keep no state, so the tests are small areas with
 * limits placed just inside and just outside the accepted range. Invalid arguments raise a
 * ValueError whose text is part of the contract.
 */
#include "tarvik/lookup/layout.h"

#include "tarvik/base/errors.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using Anchor = LayoutAnchor;
using Mode = LayoutComparisonMode;

// Returns the text of the ValueError, or an empty string if the question was answered. Other
// exceptions pass through and fail the test.
std::string refusal(const std::function<void()>& question)
{
    try {
        question();
        return "";
    } catch (const ValueError& error) {
        return error.message();
    }
}

TEST(Layout, ComparesSizes)
{
    Area small(0, 0, 10, 10), wide(0, 20, 20, 30), banner(0, 0, 100, 50);
    EXPECT_FALSE(are_similar_size({small, wide}));
    EXPECT_TRUE(are_similar_size({small, Area(0, 0, 14, 10)}));
    // Height comes before width: 46 is compared with 50 and 104 with 100. Swapped, as in the next
    // check, the same area no longer fits.
    EXPECT_TRUE(is_similar_size(banner, 46, 104));
    EXPECT_FALSE(is_similar_size(banner, 100, 50));

    // The ratio is width by height, here 100 / 50 = 2.
    EXPECT_TRUE(has_aspect_ratio(banner, 2));
    EXPECT_FALSE(has_aspect_ratio(banner, 2.2));
    EXPECT_TRUE(has_aspect_ratio(banner, 2, 0)) << "without tolerance only the exact ratio fits";
    EXPECT_FALSE(has_aspect_ratio(banner, 2.01, 0));
    EXPECT_EQ(refusal([&] { has_aspect_ratio(banner, 0); }), "Ratio equals 0");
    EXPECT_EQ(refusal([&] { has_aspect_ratio(banner, 2, -0.1); }), "Impossible must larger than 0");
}

TEST(Layout, SeesWhatIsInside)
{
    Area window(0, 0, 100, 100);
    // The second area shares a corner with the window, so touching the border is still inside. The
    // flag in the next check rules that out.
    EXPECT_TRUE(are_inside({Area(0, 0, 10, 10), Area(90, 90, 100, 100)}, window));
    EXPECT_FALSE(are_inside({Area(0, 0, 10, 10)}, window, true));
    EXPECT_TRUE(are_inside({}, window));
    // The margins move the borders to x 20, y 10 and y 90. The area lies 4 pixels beyond each of
    // them and passes; at x 15 it is 5 beyond and fails.
    EXPECT_TRUE(is_inside_with_margins({16, 6, 20, 94}, window, {.top = 10, .bottom = 10, .left = 20}));
    EXPECT_FALSE(is_inside_with_margins({15, 6, 20, 94}, window, {.top = 10, .bottom = 10, .left = 20}));
}

TEST(Layout, SeesAlignment)
{
    // The left edges differ by 1 and the right edges by 20, so a tolerance of 19 is just too
    // small. The middles are 15 and 25.5, and a tolerance of 10 accepts them, so the half pixel
    // does not count.
    Areas column{{10, 0, 20, 10}, {11, 20, 40, 30}};
    EXPECT_TRUE(are_aligned_in_column(column, Anchor::LEFT));
    EXPECT_FALSE(are_aligned_in_column(column, Anchor::LEFT, 0));
    EXPECT_FALSE(are_aligned_in_column(column));
    EXPECT_TRUE(are_aligned_in_column(column, Anchor::MIDDLE, 10));
    EXPECT_FALSE(are_aligned_in_column(column, Anchor::RIGHT, 19));

    Areas row{{0, 10, 10, 20}, {20, 11, 30, 40}};
    EXPECT_TRUE(are_aligned_in_row(row, Anchor::TOP));
    EXPECT_FALSE(are_aligned_in_row(row, Anchor::BOTTOM));
    EXPECT_FALSE(are_aligned_in_row(row));

    // A row is compared by vertical positions and a column by horizontal ones, so the other kind
    // of anchor is refused rather than answered with false.
    EXPECT_EQ(refusal([&] { are_aligned_in_row(row, Anchor::LEFT); }),
              "Invalid alignment mode: 'LayoutAnchor.LEFT'");
    EXPECT_EQ(refusal([&] { are_aligned_in_column(column, Anchor::TOP); }),
              "Invalid alignment mode: 'LayoutAnchor.TOP'");
    EXPECT_NE(refusal([] { are_aligned_in_row({}); }), "");
}

TEST(Layout, SeesSpacing)
{
    // The elements are out of order on purpose, as callers need not sort them. Their tops 5 and 7
    // form one row and 35 the other. The gap is 35 - 15 = 20 from the shorter neighbour and 18
    // from the longer.
    Areas elements{{0, 35, 10, 45}, {0, 5, 10, 15}, {20, 7, 30, 17}};
    EXPECT_TRUE(are_spaced_in_rows(elements, 2, 20, 2));
    EXPECT_FALSE(are_spaced_in_rows(elements, 2, 19, 2)) << "the widest gap counts";
    EXPECT_FALSE(are_spaced_in_rows(elements, 2, 20, 1)) << "three rows";
    EXPECT_FALSE(are_spaced_in_rows(elements, 4, 20, 2));
    // The tops are 0, 2 and 4. With a tolerance of 2 the third is too far from the first and opens
    // a new row, although it is near the second.
    EXPECT_TRUE(are_spaced_in_rows({{0, 0, 9, 4}, {0, 2, 9, 6}, {0, 4, 9, 8}}, 2, 0, 2))
        << "the first element of a row is its measure, not the last";

    EXPECT_TRUE(are_spaced_in_columns(elements, 2, 10, 0));
    EXPECT_FALSE(are_spaced_in_columns(elements, 2, 9, 0));
    // Three elements satisfy a grid of two by two, so a cell may stay empty. The gap between
    // columns, 10, comes before that between rows, 20.
    EXPECT_TRUE(are_spaced_in_grid(elements, 2, 2, 10, 20, 2));

    EXPECT_EQ(refusal([&] { are_spaced_in_rows(elements, 0, 1, 1); }),
              "Invalid number of rows: '0', it must be larger than 0");
    EXPECT_EQ(refusal([&] { are_spaced_in_columns(elements, 1, -1, 1); }),
              "Invalid maximum empty space between columns: '-1', it must be >= than 0");
    EXPECT_EQ(refusal([&] { are_spaced_in_rows(elements, 1, 1, -1); }),
              "Invalid maximum difference in y-axis among elements in one row: -1, it must be >= than 0");
}

TEST(Layout, ComparesPositions)
{
    struct Case
    {
        Area element, other;
        Mode mode;
        bool lefter, righter;
    };
    // WHOLE needs a real gap, CENTER compares the middles, here 6 and 7, and EXTREME the outermost
    // edges. The wide element sticks out on both sides, so it is lefter and righter at once.
    for (const auto& [element, other, mode, lefter, righter] : std::vector<Case>{
             {{0, 0, 10, 10}, {10, 0, 20, 10}, Mode::WHOLE, false, false}, // they touch
             {{0, 0, 10, 10}, {11, 0, 20, 10}, Mode::WHOLE, true, false},
             {{11, 0, 20, 10}, {0, 0, 10, 10}, Mode::WHOLE, false, true},
             {{0, 0, 12, 10}, {2, 0, 12, 10}, Mode::CENTER, true, false},
             {{0, 0, 30, 10}, {2, 0, 12, 10}, Mode::EXTREME, true, true},
             {{2, 0, 12, 10}, {2, 0, 12, 10}, Mode::EXTREME, false, false},
         }) {
        // Swaps the axes, so that above and below can be checked with the answers for left and
        // right.
        auto turned = [](const Area& area) { return Area(area.y_min, area.x_min, area.y_max, area.x_max); };
        SCOPED_TRACE(element.text_form() + other.text_form());
        EXPECT_EQ(is_lefter(element, other, mode), lefter);
        EXPECT_EQ(is_righter(element, other, mode), righter);
        EXPECT_EQ(is_above(turned(element), turned(other), mode), lefter);
        EXPECT_EQ(is_below(turned(element), turned(other), mode), righter);
    }
}

TEST(Layout, MeasuresDistancesAndIntersections)
{
    Area first(0, 0, 10, 10), second(15, 0, 20, 10);
    // The horizontal gap is 15 - 10 = 5. Although both areas span the same heights, a vertical
    // limit of 0 is refused and 10, their height, is accepted. By centres the distance is 12.5
    // across and 0 down, so 12 passes and 11 does not.
    EXPECT_FALSE(are_within_distance(first, second, 5, 0));
    EXPECT_TRUE(are_within_distance(first, second, 5, 10));
    EXPECT_TRUE(are_within_distance(first, second, 12, 0, Mode::CENTER));
    EXPECT_FALSE(are_within_distance(first, second, 11, 0, Mode::CENTER));
    EXPECT_EQ(refusal([&] { are_within_distance(first, second, 1, 1, Mode::WHOLE); }),
              "Invalid comparison mode: 'LayoutComparisonMode.WHOLE'");

    // One pair is enough: the last two areas share the edge at x 10, while the first lies apart.
    // The flag decides whether a mere touch counts, and a single area has nothing to meet.
    EXPECT_TRUE(are_intersecting({Area(50, 50, 60, 60), first, Area(10, 0, 20, 10)}, false));
    EXPECT_FALSE(are_intersecting({Area(50, 50, 60, 60), first, Area(10, 0, 20, 10)}, true));
    EXPECT_FALSE(are_intersecting({first}, false));
}

}
}
