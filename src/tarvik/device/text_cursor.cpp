/*
 * Tells from pictures of a screen whether a click brought a text cursor, and what typing or
 * marking has changed since. wait_for_text_cursor looks at the target again and again, and Change
 * sorts each difference into cursors, marked blocks and the rest. What it finds decides in
 * keys_to_end which keys lead behind the text. The other public functions compare two pictures or
 * watch for a blink. None of them keeps anything between calls, so the caller must hold on to the
 * earlier picture.
 */
#include "tarvik/device/text_cursor.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/sleep.h"
#include "tarvik/image/pixels.h"

#include <algorithm>
#include <fmt/format.h>
#include <opencv2/imgproc.hpp>
#include <optional>
#include <vector>

namespace tarvik {

namespace {

constexpr int MARGIN = 4;                               // pixels around a field that may belong to it
constexpr int CURSOR_WIDTH = 4;                         // pixels, at most
constexpr int CURSOR_HEIGHT = 10;                       // pixels, at least
constexpr int WIDTH_OF_WORDS = 60;                      // pixels beside a cursor that belong to its line
constexpr double BLINK = 1.3;                           // seconds, more than a text cursor stays as it is
constexpr double SHORT_BLINK = 0.9;                     // the same for nearly all
constexpr double SOON = 0.1;                            // seconds in which most show a new cursor
constexpr double SHORT_PAUSE = 0.01, LONG_PAUSE = 0.05; // seconds

cv::Rect around(const BoundBox& element, const cv::Size& screen)
{
    // A mere text gets 12 pixels on each side instead of 4. The result is cut to the screen and so
    // may be smaller than the element, or empty.
    const bool is_text = element.label == TarvikCoreElementLabels::TEXT_ELEMENT;
    const int margin = is_text ? 3 * MARGIN : MARGIN; // what it stands in, such as a cell
    return cv::Rect(element.x_min - margin, element.y_min - margin, element.width() + 2 * margin,
                    element.height() + 2 * margin) &
           cv::Rect({}, screen);
}

// Some have a short line at each end.
bool is_cursor(const cv::Size& size, int pixels)
{
    // A cursor 7 wide and 16 high with a line at each end may have up to 16 + 2 * 7 = 30 pixels. A
    // filled block of that size has 112 and is none.
    constexpr int WIDTH_OF_ENDS = 7;
    return size.height >= CURSOR_HEIGHT &&
           (size.width <= CURSOR_WIDTH ||
            (size.width <= WIDTH_OF_ENDS && pixels <= size.height + 2 * size.width));
}

// What has changed between two pictures of a field.
struct Change
{
    std::vector<cv::Rect> cursors;
    std::vector<cv::Rect> selections; // marked text, as some fields show it at once
    bool has_others = false;          // but the frame of the focus
    bool has_any = false;

    // Both pictures must have the same size. A part that is only an edge sets has_any and nothing
    // else, so that the frame of the focus never hides a cursor.
    Change(const cv::Mat& before, const cv::Mat& now)
    {
        const cv::Mat changed = differing_pixels(before, now);
        cv::Mat numbers, statistics, centres;
        const int count = cv::connectedComponentsWithStats(changed, numbers, statistics, centres);
        has_any = count > 1;
        // Number 0 is the unchanged background, hence the start at 1 and the count > 1 above.
        for (int number = 1; number < count; ++number) {
            const int* part = statistics.ptr<int>(number);
            const cv::Rect place(part[cv::CC_STAT_LEFT], part[cv::CC_STAT_TOP], part[cv::CC_STAT_WIDTH],
                                 part[cv::CC_STAT_HEIGHT]);
            const int pixels = part[cv::CC_STAT_AREA];
            // A line as high as the picture, one of at most 2 pixels, or a part that fills less
            // than half of its box.
            const bool is_edge =
                place.height >= changed.rows || place.height <= 2 || pixels < place.area() / 2; // of a frame
            // The order of the tests matters: a narrow bar is full, too, and must be taken as a
            // cursor first. In a picture 32 high, marked text may be 20 high at most; a full block
            // of 25 counts among the others.
            const bool is_full = pixels > 0.8 * place.area();
            if (is_cursor(place.size(), pixels) && place.height < changed.rows)
                cursors.push_back(place);
            else if (is_full && place.height >= CURSOR_HEIGHT &&
                     place.height <= changed.rows - 2 * MARGIN - CURSOR_WIDTH)
                selections.push_back(place);
            else if (!is_edge)
                has_others = true;
        }
    }

    bool is_cursor_alone() const { return cursors.size() == 1 && selections.empty() && !has_others; }
};

// A cursor that stands still, or stood there before the click: it is longer than the letters beside it.
bool has_cursor(const cv::Mat& field)
{
    // The field must be larger than twice the margin both ways, which wait_for_text_cursor checks
    // before it calls.
    const cv::Mat inside = field(cv::Rect(MARGIN, MARGIN, field.cols - 2 * MARGIN, field.rows - 2 * MARGIN));
    // In a single line the cursor grows with the field: 40 rows inside ask for 18 pixels. Above 60
    // rows there may be several lines, and 12 are enough.
    const int least =
        inside.rows > 60 ? CURSOR_HEIGHT + 2 : std::max(CURSOR_HEIGHT + 2, inside.rows * 9 / 20);
    auto at = [&](int x, int y) { return inside.at<cv::Vec3b>(y, x); };
    // The outermost columns are left out, as a frame may reach into them. A stretch without
    // columns counts as free, so a cursor at the very start of a field passes.
    auto is_free = [&](int y, int from, int to, const cv::Vec3b& background) {
        for (int x = std::max(from, CURSOR_WIDTH); x < std::min(to, inside.cols - CURSOR_WIDTH); ++x)
            if (at(x, y) != background)
                return false;
        return true;
    };
    for (int x = 2; x < inside.cols - 2; ++x)
        for (int top = 2; top < inside.rows - least; ++top) {
            const cv::Vec3b colour = at(x, top), background = at(x, top - 1);
            // Only the top left corner of something drawn goes on from here: another colour than
            // the pixel above it, and that pixel's colour to its left.
            if (colour == background || at(x - 1, top) != background)
                continue;
            int right = x + 1, bottom = top;
            while (right < inside.cols - 1 && at(right, top) == colour)
                ++right;
            // Stops also where the colour spreads to a side, as at the bar of a letter. Both right
            // and bottom end up one behind the last pixel.
            while (bottom < inside.rows - 1 && at(x, bottom) == colour && at(x - 1, bottom) != colour &&
                   at(right, bottom) != colour)
                ++bottom;
            // Letters may stand beside the middle of a cursor, but not beside its first and last
            // row. This tells it from a tall letter within a word.
            const auto is_alone = [&](int row) {
                return is_free(row, x - WIDTH_OF_WORDS, x, background) &&
                       is_free(row, right, right + WIDTH_OF_WORDS, background);
            };
            if (right - x < CURSOR_WIDTH && bottom - top >= least && at(x, bottom) == background &&
                is_alone(top) && is_alone(bottom - 1))
                return true;
            // Goes on below the part just measured. If that part reaches the right border, bottom
            // may still equal top; without the maximum the loop would then try the same row for
            // ever.
            top = std::max(top, bottom - 1);
        }
    return false;
}

bool is_plain(const cv::Mat& place)
{
    // Compares with a picture filled with the colour of the top left pixel, so the place must not
    // be empty.
    const cv::Mat plain(place.size(), place.type(), cv::Scalar(place.at<cv::Vec3b>(0, 0)));
    return cv::countNonZero(differing_pixels(plain, place)) == 0;
}

// The only thing that changes on the screen, if it is a cursor.
std::optional<cv::Rect> blinking_cursor(const Screen& before, const Screen& now)
{
    const Change change(before.image(), now.image());
    return change.is_cursor_alone() ? std::optional(change.cursors.front()) : std::nullopt;
}

// Whether it has blinked there before the click, too: what gets the focus mostly looks different around it.
// The field of a clicked label may lie below that.
bool was_there(const cv::Rect& cursor, const ClickForText& click, const Screen& now)
{
    constexpr int FAR_BELOW = 60; // pixels
    const BoundBox& label = click.element;
    // A cursor close to the clicked element, from 12 pixels left of it to 60 below, counts as
    // brought by the click, without a look at the pictures.
    if (cursor.x >= label.x_min - 3 * MARGIN && cursor.x <= label.x_max && cursor.y >= label.y_min &&
        cursor.y <= label.y_max + FAR_BELOW)
        return false;
    const cv::Rect place = cv::Rect(cursor.x - WIDTH_OF_WORDS, cursor.y - 2 * MARGIN, 2 * WIDTH_OF_WORDS,
                                    cursor.height + 4 * MARGIN) &
                           cv::Rect({}, now.image().size());
    const cv::Mat changed = differing_pixels(click.before.image()(place), now.image()(place));
    // The cursor lies within the place, so equal counts mean that nothing around it has changed
    // since before the click. That holds also if nothing has changed at all.
    return cv::countNonZero(changed) == cv::countNonZero(changed(cursor - place.tl()));
}

// In a field with a mask the cursor covers a letter, or a blank, and blinks there. Marked text doesn't.
FoundCursor cursor_in_mask(const ClickForText& click, const cv::Rect& field, const Change& change,
                           const Screen& now)
{
    constexpr int LEAST_WIDTH = 3;                                         // pixels
    if (click.element.label == TarvikCoreElementLabels::TEXT_AREA_ELEMENT) // which may show a scroll bar now
        return FoundCursor::none;
    // Candidates are blocks about as wide as a letter: at least 3 pixels, and no wider than high.
    // Without any, the function returns at once; otherwise it may take up to SHORT_BLINK.
    std::vector<cv::Rect> covered;
    for (const std::vector<cv::Rect>& places : {change.selections, change.cursors})
        std::ranges::copy_if(places, std::back_inserter(covered), [](const cv::Rect& place) {
            return place.width >= LEAST_WIDTH && place.width <= place.height;
        });
    for (const double end = monotonic_time() + SHORT_BLINK; !covered.empty() && monotonic_time() < end;
         tarvik_sleep(SHORT_PAUSE)) {
        const Screen next = click.look();
        if (next.image().size() != now.image().size())
            break;
        const cv::Mat changed = differing_pixels(now.image()(field), next.image()(field));
        // Blinking means that more than half of the block changes against the picture in which it
        // was found. Marked text stays as it is, so the time runs out and the result is none.
        for (const cv::Rect& place : covered)
            if (2 * cv::countNonZero(changed(place)) > place.area()) {
                // The parts count from the left of the field, the click from that of the screen.
                // With the field at 100 and a click at 130, x is 30, which a block from 26 to 33
                // covers.
                const int x = click.place.x - field.x;
                return place.x <= x && x < place.br().x ? FoundCursor::on_clicked_letter
                                                        : FoundCursor::on_other_letter;
            }
    }
    return FoundCursor::none;
}

// Neither a text cursor nor the frame of the focus.
bool is_text(const cv::Mat& changed, const cv::Rect& part)
{
    constexpr int LEAST_WIDTH = 30, FRAME_WIDTH = 4; // pixels
    const cv::Rect inside(part.x + FRAME_WIDTH, part.y + FRAME_WIDTH, part.width - 2 * FRAME_WIDTH,
                          part.height - 2 * FRAME_WIDTH);
    // A frame is wide and leaves its inside unchanged: a part of 100 x 24 is checked in its inner
    // 92 x 16. One of at most 8 pixels in height has no inside and is never taken for a frame.
    const bool is_frame =
        part.width >= LEAST_WIDTH && inside.height > 0 && cv::countNonZero(changed(inside)) == 0;
    return !is_frame && !is_cursor(part.size(), cv::countNonZero(changed(part)));
}

// Without its frame and the arrows that many have at the end.
Area inside_of(const BoundBox& field)
{
    constexpr int WIDTH_OF_ARROWS = 30; // pixels
    // A field from 100 to 200 is read from 104 to 170, one from 100 to 150 up to 146. The maximum
    // below leaves at least one pixel of a tiny field.
    const int behind = field.width() > 2 * WIDTH_OF_ARROWS ? WIDTH_OF_ARROWS : MARGIN;
    const int x = field.x_min + MARGIN, y = field.y_min + MARGIN;
    return {x, y, std::max(field.x_max - behind, x + 1), std::max(field.y_max - MARGIN, y + 1)};
}

// A cursor that has stood among letters may have left several parts, all of them narrow.
bool holds_text(const cv::Mat& changed)
{
    return std::ranges::any_of(connected_parts(changed), [&](const cv::Rect& part) {
        return part.width > CURSOR_WIDTH && is_text(changed, part);
    });
}

}

bool is_text_field(const BoundBox& element)
{
    return element.label == TarvikCoreElementLabels::INPUT_ELEMENT ||
           element.label == TarvikCoreElementLabels::TEXT_AREA_ELEMENT;
}

std::optional<KeyChain> keys_to_end(FoundCursor cursor, const AddedText& text)
{
    // Within a mask, the first text starts at HOME. A later one needs a step to the right only if
    // the cursor covers the clicked letter; on another letter it stays where it is.
    const bool is_in_mask =
        cursor == FoundCursor::on_clicked_letter || cursor == FoundCursor::on_other_letter;
    if (is_in_mask && text.is_first)
        return KeyChain(BaseKey::HOME);
    if (cursor == FoundCursor::on_clicked_letter)
        return KeyChain(BaseKey::RIGHT_ARROW);
    // With no line cursor found, or with a text that is whole, no key is pressed.
    if (cursor != FoundCursor::line || text.is_whole)
        return {};
    return text.fills_area ? BaseKey::LEFT_CONTROL + BaseKey::END : KeyChain(BaseKey::END);
}

FoundCursor wait_for_text_cursor(const ClickForText& click)
{
    const cv::Rect place = around(click.element, click.before.image().size());
    // Also catches an element that lies outside the screen, whose place is cut to nothing.
    // has_cursor couldn't take off its margins from less.
    if (place.width <= 3 * MARGIN || place.height <= 3 * MARGIN)
        return FoundCursor::none;
    const bool is_known = is_text_field(click.element);
    const double start = monotonic_time();
    // The wait counts from here, and starts anew as long as the target is busy.
    double rest = start;
    bool has_changed = false, has_reacted = false;
    std::optional<cv::Rect> elsewhere;
    Screen last;
    while (monotonic_time() < rest + (has_reacted ? SHORT_BLINK : BLINK)) {
        const Screen now = click.look();
        if (now.image().size() != click.before.image().size())
            return FoundCursor::none;
        const cv::Mat field = now.image()(place);
        const Change change(click.before.image()(place), field);
        // For the first 0.1 seconds only changes are looked for, at short intervals. The search
        // for a standing cursor and the questions to the target come later.
        const bool is_soon = monotonic_time() < start + SOON;
        // Must come before the test for a line, since a narrow letter that the cursor covers would
        // pass as one. Marked text ends the wait as well, even if nothing blinks in it.
        if (const FoundCursor cursor = cursor_in_mask(click, place, change, now);
            cursor != FoundCursor::none || !change.selections.empty())
            return cursor;
        // A change of another kind in the field makes a new narrow part doubtful, so then the
        // cursor has to be found by its shape or its blinking.
        if ((!change.cursors.empty() && !change.has_others) || (!is_soon && has_cursor(field)))
            return FoundCursor::line;
        if (!is_soon && click.takes_keys())
            return FoundCursor::none;
        // Holds for the latest picture only: what has gone back to its old look by the end doesn't
        // count.
        has_changed = change.has_others;
        has_reacted = change.has_any && !is_known; // such as the cell of a table, or its head
        // With the same pixel data there is no new picture, and nothing to compare.
        if (!last.empty() && last.image().data != now.image().data) {
            // Against the previous picture instead of the one before the click, this finds a
            // cursor also where the click has changed much around it.
            const Change blink(last.image()(place), field);
            if (blink.is_cursor_alone())
                return FoundCursor::line;
            if (blink.selections.size() == 1 && blink.cursors.empty() && !blink.has_others)
                return cursor_in_mask(click, place, blink, now);
            if (auto cursor = blinking_cursor(last, now)) {
                elsewhere = cursor;
                // The element has reacted, and the cursor blinks where the surroundings have
                // changed too: the focus has gone there with the click, which is no failure.
                if (has_reacted && !was_there(*cursor, click, now))
                    return FoundCursor::none;
            }
        }
        last = now;
        if (!is_soon && click.is_busy())
            rest = monotonic_time();
        tarvik_sleep(is_soon ? SHORT_PAUSE : LONG_PAUSE);
    }
    // Time is up. A known field fails if nothing else changed in it, or if a cursor blinks
    // elsewhere; anything else fails only by such a cursor. Past this test, elsewhere is therefore
    // set whenever is_known is false, and the next one may read it. That one lets a cursor pass
    // that stands at the same height as the element.
    if (!elsewhere && (has_changed || !is_known))
        return FoundCursor::none;
    // Such as that of a command line, behind its prompt.
    if (!is_known && elsewhere->y < click.element.y_max && elsewhere->br().y > click.element.y_min)
        return FoundCursor::none;
    throw RuntimeError(fmt::format(
        "Nothing was typed, because the click brought no text cursor into {} at {}. It may be "
        "disabled or read-only. If it takes keys all the same, click it in a step of its own, and "
        "type without naming it.",
        is_known ? "the field" : fmt::format("'{}'", click.element.text),
        click.element.center_point().text_form()));
}

bool has_changed_cursor(const Screen& before, const Screen& now)
{
    if (now.image().size() != before.image().size())
        return false;
    const cv::Mat changed = differing_pixels(before.image(), now.image());
    // Changes farther away don't matter. Only the 4 pixels around a cursor must be unchanged,
    // which the equal counts show; a narrow letter within a new word mostly fails by its
    // neighbours.
    return std::ranges::any_of(Change(before.image(), now.image()).cursors, [&](const cv::Rect& cursor) {
        const cv::Rect around(cursor.x - MARGIN, cursor.y - MARGIN, cursor.width + 2 * MARGIN,
                              cursor.height + 2 * MARGIN);
        return cv::countNonZero(changed(around & cv::Rect({}, changed.size()))) ==
               cv::countNonZero(changed(cursor));
    });
}

bool has_more_than_frame(const Screen& before, const Screen& now)
{
    constexpr int LEAST_WIDTH = 30, FRAME_WIDTH = 4; // pixels
    if (now.image().size() != before.image().size())
        return true;
    const cv::Mat changed = differing_pixels(before.image(), now.image());
    // Takes all changes together, unlike has_new_text, which looks at the parts. So a cursor alone
    // counts here as more than a frame.
    const cv::Rect all = cv::boundingRect(changed);
    const cv::Rect inside(all.x + FRAME_WIDTH, all.y + FRAME_WIDTH, all.width - 2 * FRAME_WIDTH,
                          all.height - 2 * FRAME_WIDTH);
    const bool is_frame =
        all.width >= LEAST_WIDTH && inside.height > 0 && cv::countNonZero(changed(inside)) == 0;
    // Without a change the box is empty and the answer is no.
    return !all.empty() && !is_frame;
}

bool has_new_text(const Screen& before, const Screen& now)
{
    if (now.image().size() != before.image().size())
        return true;
    const cv::Mat changed = differing_pixels(before.image(), now.image());
    // Behind a narrow letter the cursor has moved, too.
    const std::vector<cv::Rect> parts = connected_parts(changed);
    // Two parts are enough, however narrow. A single one must be neither a cursor nor a frame.
    return parts.size() > 1 || (parts.size() == 1 && is_text(changed, parts.front()));
}

bool has_other_text(const Screen& before, const Screen& now, const BoundBox& field)
{
    // Parts of at most CURSOR_WIDTH are passed over, however many there are, so the old and the
    // new place of a cursor don't count as text.
    return now.image().size() != before.image().size() ||
           holds_text(crop_image(differing_pixels(before.image(), now.image()), inside_of(field)));
}

bool holds_text(const Screen& screen, const BoundBox& field)
{
    // Needs no earlier picture: it looks for what is drawn in this one, by the same rule for
    // narrow parts.
    const cv::Mat inside = crop_image(screen.image(), inside_of(field));
    if (inside.empty())
        return false;
    return holds_text(drawn_pixels(inside));
}

bool has_blinking_cursor(const std::function<Screen()>& look)
{
    Screen last = look();
    // Each picture is compared with the one before it. As BLINK is longer than a cursor stays the
    // same, one that blinks changes at least once in this time.
    for (const double end = monotonic_time() + BLINK; monotonic_time() < end; tarvik_sleep(LONG_PAUSE)) {
        Screen now = look();
        if (has_changed_cursor(last, now))
            return true;
        last = std::move(now);
    }
    return false;
}

bool has_marked_text(const Screen& before, const Screen& now, const BoundBox& field)
{
    const cv::Rect place = around(field, before.image().size());
    if (now.image().size() != before.image().size())
        return false;
    const cv::Mat first = before.image()(place), last = now.image()(place);
    // Others are places where a text is gone, stands newly, or is no longer marked. Some letters fill theirs,
    // too.
    return std::ranges::any_of(Change(first, last).selections, [&](const cv::Rect& selection) {
        // In the top row of the picture, above is the corner itself, so the last test below fails
        // there.
        const cv::Point corner = selection.tl(), above(corner.x, std::max(0, corner.y - 1));
        const cv::Mat marked = last(selection), drawn = drawn_pixels(marked);
        // Marking reaches beyond the letters, so its first and last row are nearly free of them:
        // with a width of 80, at most 20 drawn pixels in both together.
        const int letters = cv::countNonZero(drawn.row(0)) + cv::countNonZero(drawn.row(drawn.rows - 1));
        // Something must be drawn there before and now, which rules out text that came or went.
        // The corner must differ from the pixel above it, as the colour of the marking ends there.
        return !is_plain(first(selection)) && !is_plain(marked) && letters <= selection.width / 4 &&
               last.at<cv::Vec3b>(corner) != last.at<cv::Vec3b>(above);
    });
}

}
