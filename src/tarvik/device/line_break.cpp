#include "tarvik/device/line_break.h"

#include "tarvik/base/sleep.h"
#include "tarvik/device/text_cursor.h"
#include "tarvik/image/pixels.h"

#include <algorithm>
#include <opencv2/imgproc.hpp>
#include <optional>
#include <vector>

namespace tarvik {

namespace {

constexpr int GREATEST_HEIGHT = 38;     // pixels of a field that has no room for a second line
constexpr int FRAME = 3;                // pixels to both sides of where a field ends
constexpr int CURSOR_WIDTH = 4;         // pixels
constexpr int LEFT = 200, RIGHT = 120;  // pixels beside a field where its label or a button may stand
constexpr int BETWEEN_WORDS = 24;       // pixels, at most
constexpr int GAP = 6, ROW_HEIGHT = 26; // pixels
constexpr int LEAST_INK = 20;           // pixels that tell something
constexpr double TIME_TO_REACT = 1;     // seconds
constexpr double REST = 0.1;            // seconds without a change
constexpr double TIME_TO_PRESS = 0.35;  // the same, where a button may be held down for a moment
constexpr double LONGEST = 2;           // seconds for something that never rests
constexpr double PAUSE = 0.02;

// The outlines of what is drawn somewhere, whatever its colours.
cv::Mat outlines(const cv::Mat& picture)
{
    constexpr int LEAST_CONTRAST = 12;
    cv::Mat grey, down, across;
    cv::cvtColor(picture, grey, cv::COLOR_BGR2GRAY);
    cv::Sobel(grey, across, CV_16S, 1, 0, 1);
    cv::Sobel(grey, down, CV_16S, 0, 1, 1);
    return (cv::abs(across) > LEAST_CONTRAST) | (cv::abs(down) > LEAST_CONTRAST);
}

enum class Drawn
{
    nothing,
    same,
    other,
};

cv::Rect on(const cv::Mat& screen, const cv::Rect& place)
{
    return place & cv::Rect({}, screen.size());
}

cv::Rect around(const cv::Rect& field, int margin)
{
    return {field.x - margin, field.y - margin, field.width + 2 * margin, field.height + 2 * margin};
}

// The focus may give a frame another colour.
bool has_frame(const cv::Mat& before, const cv::Mat& now, const cv::Rect& field)
{
    const cv::Rect place = on(before, around(field, FRAME));
    cv::Mat former = outlines(before(place)), present;
    former(on(former, around(field, -FRAME) - place.tl())).setTo(0);
    cv::dilate(outlines(now(place)), present, cv::Mat::ones(3, 3, CV_8U));
    return 2 * cv::countNonZero(former & present) >= cv::countNonZero(former);
}

// What has become of words, pictures and the like.
Drawn compare(const cv::Mat& before, const cv::Mat& now, const cv::Rect& place)
{
    constexpr double SAME = 0.7;
    const cv::Rect inside = on(before, place);
    if (inside.empty())
        return Drawn::nothing;
    const cv::Mat ink = outlines(before(inside));
    const int size = cv::countNonZero(ink),
              changed = cv::countNonZero(ink & differing_pixels(before(inside), now(inside)));
    return size < LEAST_INK ? Drawn::nothing : size - changed >= SAME * size ? Drawn::same : Drawn::other;
}

// What is drawn nearest to the left of a field, such as its label; empty where nothing is.
cv::Rect label_of(const cv::Mat& screen, const cv::Rect& field)
{
    const cv::Rect place = on(screen, {field.x - GAP - LEFT, field.y, LEFT, field.height});
    if (place.empty())
        return {};
    const cv::Mat ink = outlines(screen(place));
    int begin = place.width, end = 0;
    for (int x = place.width - 1; x >= 0 && (end == 0 || begin - x <= BETWEEN_WORDS); --x)
        if (cv::countNonZero(ink.col(x)) > 0) {
            begin = x;
            end = std::max(end, x + 1);
        }
    return end == 0 ? cv::Rect() : cv::Rect(place.x + begin, place.y, end - begin, place.height);
}

// How far a label has moved: a list that grows above a field takes both along. Nothing when it is gone.
std::optional<int> way_of(const cv::Mat& before, const cv::Mat& now, const cv::Rect& label)
{
    constexpr double SAME = 0.95;
    if (label.empty() || cv::countNonZero(outlines(before(label))) < LEAST_INK)
        return {};
    cv::Mat likeness;
    cv::matchTemplate(now(on(now, {label.x, 0, label.width, now.rows})), before(label), likeness,
                      cv::TM_CCOEFF_NORMED);
    double most = 0;
    cv::Point place;
    cv::minMaxLoc(likeness, nullptr, &most, nullptr, &place);
    return most >= SAME ? std::optional(place.y - label.y) : std::nullopt;
}

// The frame and the label stay, while a list grows beside the field or the focus goes to the next one.
std::optional<int> way_of_field(const cv::Mat& before, const cv::Mat& now, const cv::Rect& field)
{
    const cv::Rect label = label_of(before, field);
    const Drawn words = compare(before, now, label);
    if (!has_frame(before, now, field) || words == Drawn::other)
        return way_of(before, now, label);
    if (words == Drawn::same)
        return 0;
    const std::vector others{
        compare(before, now, {field.x, field.y - GAP - ROW_HEIGHT, field.width, ROW_HEIGHT}),
        compare(before, now, {field.x, field.br().y + GAP, field.width, ROW_HEIGHT}),
        compare(before, now, {field.br().x + GAP, field.y, RIGHT, field.height}),
    };
    const bool is_there =
        std::ranges::count(others, Drawn::other) < 2 || std::ranges::count(others, Drawn::same) > 0;
    return is_there ? std::optional(0) : std::nullopt;
}

// The text of the field is gone, or marked.
bool has_changed_inside(const cv::Mat& before, const cv::Mat& now, const cv::Rect& field)
{
    const cv::Rect inside = on(before, around(field, -2 * FRAME));
    return !inside.empty() &&
           std::ranges::any_of(connected_parts(differing_pixels(before(inside), now(inside))),
                               [](const cv::Rect& part) { return part.width > CURSOR_WIDTH; });
}

// Behind a text that stays, a sign may come that clears the field, with those of a list.
bool has_other_text(const cv::Mat& before, const cv::Mat& now, const cv::Rect& field)
{
    constexpr int WIDTH_OF_SIGNS = 60;
    cv::Rect text = field;
    if (field.width > 2 * WIDTH_OF_SIGNS)
        text.width -= WIDTH_OF_SIGNS;
    return has_changed_inside(before, now, text);
}

// But for the text cursor in the field, which blinks.
bool has_changed(const cv::Mat& before, const cv::Mat& now, const cv::Rect& field)
{
    return std::ranges::any_of(connected_parts(differing_pixels(before, now)), [&](const cv::Rect& part) {
        return part.width > CURSOR_WIDTH || (part & field) != part;
    });
}

// Whether the text cursor has stayed, so that what follows would get behind the text that still stands there.
bool keeps_cursor(const EnterInField& enter)
{
    constexpr double BLINK = 1.3; // seconds, more than a text cursor stays as it is
    Screen last = enter.look();
    for (const double end = monotonic_time() + BLINK; monotonic_time() < end; tarvik_sleep(PAUSE)) {
        Screen now = enter.look();
        if (has_changed_cursor(last, now))
            return has_changed_cursor(Screen(crop_image(last.image(), enter.field)),
                                      Screen(crop_image(now.image(), enter.field)));
        last = std::move(now);
    }
    return false;
}

}

bool is_one_line(const BoundBox& element)
{
    return element.label == TarvikCoreElementLabels::INPUT_ELEMENT && element.height() <= GREATEST_HEIGHT;
}

std::string wait_for_enter(EnterInField& enter)
{
    const cv::Rect field(enter.field.x_min, enter.field.y_min, enter.field.width(), enter.field.height());
    const cv::Mat& before = enter.before.image();
    const double start = monotonic_time();
    double free_since = start, last_change = start;
    bool has_reacted = false;
    for (Screen last = enter.before;; tarvik_sleep(PAUSE)) {
        const bool is_busy = enter.is_busy();
        const Screen now = enter.look();
        if (now.image().size() != before.size())
            return line_break::HAS_LEFT;
        const double time = monotonic_time();
        if (is_busy)
            free_since = time;
        if (now.image().data != last.image().data && has_changed(last.image(), now.image(), field)) {
            last_change = time;
            has_reacted = true;
        }
        last = now;
        const double rest = time - std::max(free_since, last_change);
        const bool has_taken_text = has_changed_inside(before, now.image(), field);
        if (has_reacted &&
            (rest >= (has_taken_text ? REST : TIME_TO_PRESS) || time - free_since >= LONGEST)) {
            const std::optional<int> way = way_of_field(before, now.image(), field);
            if (!way)
                return line_break::HAS_LEFT;
            enter.field.y_min += *way;
            enter.field.y_max += *way;
            return has_other_text(before, now.image(), field) || !keeps_cursor(enter)
                       ? ""
                       : line_break::HAS_NO_EFFECT;
        }
        if (!has_reacted && rest >= TIME_TO_REACT)
            return line_break::HAS_NO_EFFECT;
    }
}

}
