/*
 * Checks when a found box still counts as valid on a newer screen. validate_box compares the
 * pixels of the box on both screens and gives a verdict with a reason; validate_boxes needs them
 * all to pass. Small faint changes and a single text cursor in an input are tolerated, other
 * changes are not.
 */
#include "tarvik/lookup/box_validation.h"

#include <gtest/gtest.h>
#include <opencv2/imgproc.hpp>

namespace tarvik {
namespace {

using enum TarvikCoreElementLabels;

TEST(BoxValidation, OverlooksOnlyACursorAndNoise)
{
    const cv::Mat before(60, 200, CV_8UC3, cv::Scalar(200, 200, 200));
    const BoundBox input(20, 10, 120, 40, INPUT_ELEMENT);
    struct Case
    {
        const char* change;
        std::vector<cv::Rect> where;
        cv::Scalar color;
        std::string reason;
        TarvikCoreElementLabels label = INPUT_ELEMENT;
    };
    const cv::Scalar BLACK, BRIGHTER(201, 201, 201), LESS_BLUE(199, 200, 200);
    // The box has 100 x 30 = 3000 pixels, so 5% is 150. The 20 x 20 square has 400 and fails,
    // though it is just 3.3% of the whole screen; the two noise patches have 43. One step less
    // blue disappears in grey, where blue weighs about a tenth.
    for (const auto& [change, where, color, reason, label] : std::vector<Case>{
             {"nothing", {}, BLACK, ""},
             {"beside the box", {{130, 10, 40, 30}}, BLACK, "", ICON_ELEMENT},
             {"a cursor", {{60, 15, 2, 18}}, BLACK, ""},
             {"a cursor in an icon", {{60, 15, 2, 18}}, BLACK, "Invalid label icon", ICON_ELEMENT},
             {"an underline", {{60, 15, 18, 2}}, BLACK, "With a cursor"},
             {"two cursors", {{60, 15, 2, 18}, {70, 15, 2, 18}}, BLACK, "With a cursor"},
             {"an edge", {{60, 15, 1, 18}, {61, 15, 4, 1}}, BLACK, "With a cursor"},
             {"noise", {{60, 15, 9, 3}, {80, 20, 4, 4}}, BRIGHTER, ""},
             {"much of it", {{30, 15, 20, 20}}, BLACK, "Difference >5% of the image"},
             {"noise everywhere", {{30, 15, 20, 20}}, BRIGHTER, "Difference >5% of the image"},
             {"a tone that grey does not show", {{30, 15, 20, 20}}, LESS_BLUE, ""},
         }) {
        cv::Mat now = before.clone();
        for (const cv::Rect& part : where)
            now(part).setTo(color);
        BoundBox box = input;
        box.label = label;
        BoxValidation validation = validate_box(Screen(before), Screen(now), box);
        // An empty reason stands for a valid box, so one column of the table covers both fields.
        EXPECT_EQ(validation.is_valid, reason.empty()) << change;
        EXPECT_EQ(validation.reason, reason) << change;
    }
}

TEST(BoxValidation, StaysOnTheScreen)
{
    Screen screen(cv::Mat::zeros(60, 200, CV_8UC3)), smaller(cv::Mat::zeros(30, 200, CV_8UC3));
    cv::Mat marked = screen.image().clone();
    marked(cv::Rect(0, 0, 5, 5)).setTo(255);
    // Cut to the screen, this box is 10 x 10 pixels, of which 25 have changed. The next one keeps
    // an unchanged corner, and the third has no pixels left to differ.
    EXPECT_FALSE(validate_box(screen, Screen(marked), BoundBox(-20, -20, 10, 10)).is_valid);
    EXPECT_TRUE(validate_box(screen, Screen(marked), BoundBox(190, 50, 250, 90)).is_valid);
    EXPECT_TRUE(validate_box(screen, Screen(marked), BoundBox(300, 300, 400, 400)).is_valid);
    // Both screens are black, so only their size matters. The first box fits on both; the second
    // reaches y 40, beyond the 30 rows of the smaller screen, and spoils the whole list.
    EXPECT_TRUE(validate_boxes(screen, smaller, {BoundBox(0, 0, 10, 10)}));
    EXPECT_FALSE(validate_boxes(screen, smaller, {BoundBox(0, 0, 10, 10), BoundBox(0, 20, 10, 40)}));
}

}
}
