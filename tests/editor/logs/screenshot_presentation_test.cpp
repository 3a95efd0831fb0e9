/*
 * Checks how log records are matched to a list of screenshots: which position is marked for the
 * error and which for warnings, what caption a screenshot gets, and that a drawing that fails does
 * not stop the next one. The records are made by row(), whose fixed time and logger name come back
 * in the expected captions.
 */
#include "editor/core/archive/screenshot_presentation.h"

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

using testing::ElementsAre;

LogRow row(const char* level, const char* image = "", const char* message = "")
{
    return {.time = "02:00", .level = level, .logger_name = "robot", .msg = message, .image = image};
}

TEST(ScreenshotPresentation, MarksWhatIsNearestToErrorsAndWarnings)
{
    struct Case
    {
        std::vector<LogRow> records;
        std::optional<int> error;
        std::vector<int> warnings;
    };
    // Positions count in the list a, b, c. With "a", an error, a debug record and "b", the error
    // is one step from a and two from b, so 0 is marked; at equal distance the later one wins. An
    // error whose own image is not in the list marks nothing. In the long case c and a give the
    // warnings 2 and 0, sorted and without the repeated a, while b is left to the error.
    const Case CASES[] = {
        {{row("ERROR")}, {}, {}},
        {{row("INFO", "a"), row("ERROR"), row("INFO", "b")}, 1, {}}, // as far from both
        {{row("INFO", "a"), row("ERROR"), row("DEBUG"), row("INFO", "b")}, 0, {}},
        {{row("ERROR", "a"), row("error", "c"), row("INFO", "b")}, 2, {}}, // the last one counts
        {{row("ERROR", "lost"), row("INFO", "b")}, {}, {}},
        {{row("WARN", "c"), row("WARNING", "b"), row("WARNING", "a"), row("WARNING", "a"), row("ERROR", "b")},
         1,
         {0, 2}},
        {{row("CRITICAL", "a")}, {}, {}},
    };
    for (const Case& c : CASES) {
        const auto shown = build_presentation(c.records, {"a", "b", "c"});
        EXPECT_EQ(shown.error_position, c.error) << &c - CASES;
        EXPECT_EQ(shown.warning_positions, c.warnings) << &c - CASES;
    }
}

TEST(ScreenshotPresentation, TellsTheGravestOfEachScreenshot)
{
    // Captions follow the list of screenshots, not the log. A graver record replaces a lighter
    // one, and of equally grave ones the first stays: "clicked" beats "waits", but "typed" does
    // not beat "clicked".
    const auto shown = build_presentation({row("DEBUG", "a", "waits"), row("ERROR", "b", "first"),
                                           row("ERROR", "b", "second"), row("INFO", "a", "clicked"),
                                           row("INFO", "a", "typed")},
                                          {"b", "a", "c"});
    std::vector<std::string> captions;
    for (const ShownScreenshot& screenshot : shown.screenshots)
        captions.push_back(screenshot.description);
    EXPECT_THAT(captions, ElementsAre("02:00 [ERROR] robot — first", "02:00 [INFO] robot — clicked", ""));
    EXPECT_EQ(shown.position_of("a"), 1);
    EXPECT_FALSE(shown.position_of("lost"));

    // Of a traceback only the last line is kept, after the text that stood before it.
    LogRow failed =
        row("ERROR", "a", "Step failed: Traceback (most recent call last):\n  File 1\nKeyError: 'x'\n");
    failed.robot_id = "web-1";
    failed.line_info = "ln 12";
    EXPECT_EQ(describe_log_record(failed),
              "02:00 [ERROR] robot — Step failed: KeyError: 'x'  ·  robot_id=web-1, line_info=ln 12");
}

TEST(ScreenshotPresentation, DrawsWhatItCan)
{
    cv::Mat image(20, 20, CV_8UC3, cv::Scalar::all(0));
    // OpenCV refuses a line of negative thickness, so the arrow cannot be drawn, but the point
    // after it must be.
    apply_overlays(image, {logging::MethodArrowedLine{
                               .start_point = {1, 1}, .end_point = {5, 5}, .kwargs = {{"thickness", -7}}},
                           logging::MethodDrawPoint{.point = {10, 10}, .color = {0, 0, 255}}});
    EXPECT_EQ(image.at<cv::Vec3b>(10, 10), cv::Vec3b(0, 0, 255));
}

}
}
