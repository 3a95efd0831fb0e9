/*
 * Checks how two boundary boxes and a set of flags become the area to search between them. By
 * default the area encloses both boxes; flags cut a box off or stretch a side to the edge of the
 * display. A missing boundary is replaced by the corner of the screen. Combinations that
 * contradict each other or leave no area end in an error.
 */
#include "tarvik/base/errors.h"
#include "tarvik/search/boundary_area.h"
#include "tarvik/search/elements.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using enum BoundaryType;

const UiSize DISPLAY(1920, 1080);
const Area FIRST(10, 10, 50, 30), SECOND(100, 100, 150, 130);

// Uses the same boxes as the boundaries to search for and as the places found, so that the
// calculation can be tested without any search.
Area between(std::optional<Area> first, std::optional<Area> second, BoundaryType type = DEFAULT)
{
    auto boundary = [](const std::optional<Area>& area) {
        return area ? std::optional<SearchTarget>(*area) : std::nullopt;
    };
    return BoundaryArea(boundary(first), boundary(second), type).calc_working_area(first, second, DISPLAY);
}

TEST(BoundaryArea, SpansItsBoundaries)
{
    // These two share the range from 40 to 60 horizontally but are apart vertically. Excluding the
    // first therefore only works on its height, where the area starts at 30.
    const Area WIDE(10, 100, 150, 130), NARROW(40, 10, 60, 30);
    struct
    {
        std::optional<Area> first, second;
        BoundaryType type;
        Area expected;
    } const CASES[] = {
        {FIRST, SECOND, DEFAULT, {10, 10, 150, 130}},
        {FIRST, SECOND, EXCLUDE_FIRST, {50, 30, 150, 130}},
        {FIRST, SECOND, EXCLUDE_SECOND, {10, 10, 100, 100}},
        {FIRST, SECOND, EXCLUDE_BOTH, {50, 30, 100, 100}},
        {FIRST, SECOND, RIGHT_EDGE, {10, 10, 1920, 130}},
        {SECOND, FIRST, EXCLUDE_FIRST_WIDTH, {10, 10, 100, 130}}, // from the lower right to the upper left
        {NARROW, WIDE, DEFAULT, {10, 10, 150, 130}},
        {NARROW, WIDE, EXCLUDE_FIRST_HEIGHT, {10, 30, 150, 130}},
        {NARROW, WIDE, EXCLUDE_FIRST, {10, 30, 150, 130}},
        {Area(30, 110, 60, 120), WIDE, DEFAULT, WIDE}, // inside
        {FIRST, {}, DEFAULT, {10, 10, 1920, 1080}},
        {FIRST, {}, EXCLUDE_SECOND, {10, 10, 1920, 1080}},
        {{}, SECOND, DEFAULT, {0, 0, 150, 130}},
    };
    for (const auto& [first, second, type, expected] : CASES) {
        Area area = between(first, second, type);
        EXPECT_TRUE(area == expected) << printed(type) << ": " << area.text_form();
    }

    try {
        // Asked for the width alone, the calculation has nothing it could cut off, unlike the
        // plain EXCLUDE_FIRST above, which falls back to the height.
        between(NARROW, WIDE, EXCLUDE_FIRST_WIDTH);
        FAIL() << "the boxes overlap from left to right";
    } catch (const ValueError& error) {
        EXPECT_STREQ(error.what(), "Cannot exclude area of overlapping boxes");
    }
    // The boxes touch at 50, 30, so without both of them the area would start and end in the same
    // point.
    EXPECT_THROW(between(Area(10, 10, 50, 30), Area(50, 30, 90, 60), EXCLUDE_BOTH),
                 ValueError); // nothing remains
}

TEST(BoundaryArea, TakesTheScreensCornerForAMissingBoundary)
{
    EXPECT_EQ(BoundaryArea(Text("a")).b_type, DEFAULT | BOTTOM_EDGE | RIGHT_EDGE);
    // The flag for excluding the first boundary is dropped, as there is no first box to exclude.
    EXPECT_EQ(BoundaryArea({}, Text("a"), EXCLUDE_FIRST).b_type, TOP_EDGE | LEFT_EDGE);
    // The left edge of the screen and the end of the first box cannot both be where the area
    // starts.
    EXPECT_THROW(BoundaryArea(Text("a"), Text("b"), LEFT_EDGE | EXCLUDE_FIRST_WIDTH), ValueError);
}

}
}
