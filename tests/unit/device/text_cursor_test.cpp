/*
 * Checks which keys lead the text cursor behind the text of a clicked field, or that none are
 * needed. Each case paints a small field, lets a cursor appear in it by inverting a rectangle, and
 * passes both pictures to the search. What is found there and what is known about the text to be
 * added then decide the keys.
 */
#include "tarvik/device/text_cursor.h"

#include "support/fake_time.h"

#include <gmock/gmock.h>
#include <opencv2/imgproc.hpp>

namespace tarvik {
namespace {

const BoundBox FIELD(100, 100, 300, 126, TarvikCoreElementLabels::INPUT_ELEMENT);
constexpr Point CLICKED(137, 113); // on the last digit

Screen field(const cv::Rect& covered = {})
{
    cv::Mat image(300, 400, CV_8UC3, cv::Scalar(255, 255, 255));
    cv::rectangle(image, {100, 100}, {299, 125}, {120, 120, 120});
    cv::putText(image, "6021", {106, 119}, cv::FONT_HERSHEY_PLAIN, 0.9, {0, 0, 0});
    // Inverting stands for a cursor or a selection; an empty rectangle leaves the field as it was
    // before the click.
    if (!covered.empty())
        cv::bitwise_not(image(covered), image(covered));
    return Screen(image);
}

std::optional<KeyChain> keys_behind_click(const cv::Rect& covered, bool blinks, const AddedText& text)
{
    // Has to exist before the search starts, since the look below depends on the time that passes.
    FakeTime time;
    const Screen before = field(), with_cursor = field(covered);
    const FoundCursor cursor = wait_for_text_cursor({
        .element = FIELD,
        .place = CLICKED,
        .before = before,
        .look =
            [&] {
                // Whole half seconds are counted, and odd ones show the field without its cursor:
                // at 0.7 s the quotient is 1.4, cut to 1. Without blinking, the covered picture is
                // returned every time.
                constexpr double HALF = 0.5; // seconds
                return blinks && static_cast<int>(monotonic_time() / HALF) % 2 ? before : with_cursor;
            },
    });
    return keys_to_end(cursor, text);
}

TEST(TextCursor, IsLedBehindTheTextOfAField)
{
    // The digit spans x 132 to 140 and holds the click at 137. The line and the blank both start
    // at 141, right behind it, and differ only in width, 1 against 4.
    const cv::Rect line(141, 105, 1, 16), on_digit(132, 105, 9, 16), on_blank(141, 105, 4, 16),
        text(105, 105, 36, 16);
    EXPECT_EQ(keys_behind_click(line, true, {}), KeyChain(BaseKey::END));
    EXPECT_EQ(keys_behind_click(line, true, {.is_whole = true}), std::nullopt);
    EXPECT_EQ(keys_behind_click(line, true, {.fills_area = true}), BaseKey::LEFT_CONTROL + BaseKey::END);
    EXPECT_EQ(keys_behind_click(text, false, {}), std::nullopt) << "the text gives way to the next one";
    // The same block that stays still needs no keys; only blinking makes it a cursor.
    EXPECT_EQ(keys_behind_click(on_digit, false, {}), std::nullopt);

    // A mask takes letters at its cursor, and none behind its end.
    EXPECT_EQ(keys_behind_click(on_digit, true, {}), KeyChain(BaseKey::RIGHT_ARROW));
    EXPECT_EQ(keys_behind_click(on_blank, true, {}), std::nullopt);
    EXPECT_EQ(keys_behind_click(on_blank, true, {.is_first = true}), KeyChain(BaseKey::HOME));
}

}
}
