#include "tarvik/robot/actions/typed_place.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/sleep.h"
#include "tarvik/base/text.h"
#include "tarvik/device/line_break.h"
#include "tarvik/device/text_cursor.h"
#include "tarvik/image/pixels.h"
#include "tarvik/logging/shown_secrets.h"
#include "tarvik/lookup/objects.h"
#include "tarvik/search/elements.h"
#include "tarvik/services/image_collector.h"
#include "tarvik/text/normalize.h"
#include "tarvik/text/similarity.h"
#include "tarvik/text/typed_value.h"

#include <algorithm>
#include <fmt/format.h>
#include <functional>
#include <opencv2/imgproc.hpp>

namespace tarvik {

namespace {

constexpr int MARGIN = 4;          // pixels around a field that may belong to it
constexpr int CURSOR_WIDTH = 3;    // pixels
constexpr int FRAME_WIDTH = 8;     // pixels, with the glow that some themes draw
constexpr int LINE_HEIGHT = 40;    // pixels, more than any line of a field has
constexpr int LETTER_HEIGHT = 10;  // pixels, of small ones
constexpr int BETWEEN_LETTERS = 9; // pixels
constexpr double SHORT_PAUSE = 0.02, PAUSE = 0.2;
constexpr double TIME_TO_SHOW = 0.4;     // seconds in which most programs show a text
constexpr double PATIENCE = 5;           // the same for slow ones
constexpr double PATIENCE_WITH_KEYS = 2; // seconds for a text to go
constexpr double BLINK = 1.3;            // seconds, more than a text cursor stays as it is behind a key
constexpr double SAME_TEXT = 0.85;       // recognition errs

cv::Rect rect_of(const Area& area, int margin = 0)
{
    return {area.x_min - margin, area.y_min - margin, area.width() + 2 * margin, area.height() + 2 * margin};
}

// Words and larger things that changed, without text cursors and the frames that fields get with the focus.
std::vector<cv::Rect> changed_things(const cv::Mat& changed)
{
    cv::Mat joined, numbers, statistics, centres;
    cv::dilate(changed, joined, cv::Mat::ones(1, BETWEEN_LETTERS, CV_8U));
    std::vector<cv::Rect> found;
    const int count = cv::connectedComponentsWithStats(joined, numbers, statistics, centres);
    for (int number = 1; number < count; ++number) {
        const int* place = statistics.ptr<int>(number);
        const cv::Rect around(place[cv::CC_STAT_LEFT], place[cv::CC_STAT_TOP], place[cv::CC_STAT_WIDTH],
                              place[cv::CC_STAT_HEIGHT]);
        const cv::Mat thing = changed(around) & (numbers(around) == number);
        const cv::Rect exact = cv::boundingRect(thing);
        const cv::Rect inside(exact.x + FRAME_WIDTH, exact.y + FRAME_WIDTH, exact.width - 2 * FRAME_WIDTH,
                              exact.height - 2 * FRAME_WIDTH);
        const bool is_cursor = exact.width <= CURSOR_WIDTH;
        const bool is_edge = exact.height <= 2 && exact.width > LINE_HEIGHT;
        const bool is_frame =
            inside.width > 2 * LETTER_HEIGHT && inside.height > 0 && cv::countNonZero(thing(inside)) == 0;
        if (!is_cursor && !is_edge && !is_frame)
            found.push_back(exact + around.tl());
    }
    return found;
}

// What stood there before, selected or not any more. New letters may stand right beside it.
bool is_background(const cv::Mat& changed, const cv::Rect& thing)
{
    if (thing.height <= LETTER_HEIGHT || cv::countNonZero(changed(thing)) <= 0.8 * thing.area())
        return false;
    const auto is_full = [&](int x) { return cv::countNonZero(changed(thing).col(x)) >= 0.9 * thing.height; };
    int begin = 0, end = thing.width;
    while (begin < end && !is_full(begin))
        ++begin;
    while (end > begin && !is_full(end - 1))
        --end;
    return thing.width - (end - begin) <= CURSOR_WIDTH;
}

std::string letters_and_digits(const std::string& text)
{
    std::string result = normalize_string(text);
    std::erase_if(result, [](unsigned char sign) { return !std::isalnum(sign); });
    std::ranges::transform(result, result.begin(), [](unsigned char sign) { return std::tolower(sign); });
    return result;
}

// It may show more, or a part of a long text.
bool shows(const std::string& shown, const std::string& typed)
{
    constexpr std::size_t TELLING = 5; // letters
    return !typed.empty() && (shown.find(typed) != std::string::npos ||
                              (shown.size() >= TELLING && typed.find(shown) != std::string::npos) ||
                              get_jaro_sim(typed, shown) >= SAME_TEXT);
}

std::vector<BoundBox> lines_on(ServiceFactory& services, const Screen& screen)
{
    std::vector<BoundBox> lines = services.search_object_service()->find_elements_by_text(screen, Text());
    std::ranges::sort(lines, {}, &BoundBox::y_min);
    return lines;
}

// Those for which `is_wanted(place)` holds.
std::vector<BoundBox> words_of(const std::vector<BoundBox>& lines, auto&& is_wanted)
{
    std::vector<BoundBox> words;
    for (const BoundBox& line : lines)
        for (const BoundBox& word : line.text_boxes.empty() ? std::vector{line} : line.text_boxes)
            if (word.text_boxes.empty() && is_wanted(rect_of(word))) // phrases stand beside their words
                words.push_back(word);
    return words;
}

std::string text_of(const std::vector<BoundBox>& words)
{
    std::string text;
    for (const BoundBox& word : words)
        text += word.text;
    return letters_and_digits(text);
}

std::vector<BoundBox> words_in(const std::vector<BoundBox>& lines, const cv::Rect& place)
{
    return words_of(lines, [&](const cv::Rect& word) { return (word & place) == word; });
}

// What a field of one line shows.
struct ShownLine
{
    std::string text;
    cv::Rect place;

    bool fills(const cv::Rect& field) const { return 5 * place.width >= 4 * field.width; }
};

ShownLine line_in(const std::vector<BoundBox>& lines, const cv::Rect& field)
{
    std::vector<BoundBox> words = words_in(lines, field);
    std::ranges::sort(words, {}, &BoundBox::x_min);
    ShownLine line;
    for (const BoundBox& word : words) {
        const int gap = word.x_min - line.place.br().x;
        if (!line.text.empty() && gap > 2 * word.height())
            break; // a button in the field
        if (!line.text.empty() && gap > word.height() / 4)
            line.text += ' ';
        line.text += word.text;
        line.place |= rect_of(word);
    }
    return line;
}

// As a large field does that has its name above the text.
bool has_several_lines(const std::vector<BoundBox>& lines, const cv::Rect& field)
{
    const std::vector<BoundBox> words = words_in(lines, field);
    return std::ranges::any_of(words,
                               [&](const BoundBox& word) { return word.y_min >= words.front().y_max; });
}

// Words have come, gone or changed there. `changed` is a part of a picture.
bool shows_text(const cv::Mat& changed)
{
    return !std::ranges::all_of(changed_things(changed), std::bind_front(is_background, changed));
}

cv::Rect without_frame(const cv::Mat& field)
{
    return {FRAME_WIDTH, FRAME_WIDTH, field.cols - 2 * FRAME_WIDTH, field.rows - 2 * FRAME_WIDTH};
}

// The arrows at the end of a field, with the buttons that they stand on.
bool is_arrow(const cv::Rect& thing, int width)
{
    constexpr int WIDEST = 20, REACH = 28; // pixels
    return thing.width <= WIDEST && thing.x >= width - REACH && thing.x > width / 2;
}

// Whether nothing is drawn where the field has changed, or in all of it when it hasn't.
bool is_blank(const cv::Mat& changed, const cv::Mat& field)
{
    const cv::Rect inside = without_frame(field);
    if (inside.width <= 0 || inside.height <= 0)
        return false;
    cv::Mat ink = drawn_pixels(field(inside));
    if (cv::countNonZero(changed(inside)) > 0)
        ink &= changed(inside);
    return std::ranges::all_of(changed_things(ink),
                               [&](const cv::Rect& thing) { return is_arrow(thing, inside.width); });
}

// Whether a text has changed there, and more of it than the minutes of a clock. One in another colour, as on
// a button that can be pressed now, is the same.
bool has_new_words(const cv::Mat& changed, const std::vector<BoundBox>& lines,
                   const std::vector<BoundBox>& former_lines)
{
    return std::ranges::any_of(lines, [&](const BoundBox& line) {
        const cv::Rect place = rect_of(line) & cv::Rect({}, changed.size());
        return !place.empty() && cv::boundingRect(changed(place)).width > LINE_HEIGHT &&
               std::ranges::none_of(former_lines, [&](const BoundBox& former) {
                   return former.text == line.text && !(rect_of(former) & place).empty();
               });
    });
}

// Whether the text cursor blinks there.
bool has_focus(BaseImageCollector& image_collector, const cv::Rect& place)
{
    const Screen first = image_collector.get_current_screen();
    for (const double end = monotonic_time() + BLINK; monotonic_time() < end; tarvik_sleep(SHORT_PAUSE)) {
        const Screen next = image_collector.get_current_screen();
        if (next.image().size() != first.image().size() ||
            cv::countNonZero(differing_pixels(first.image()(place), next.image()(place))) > 0)
            return true;
    }
    return false;
}

// Where the text shows instead of the field; nothing when it doesn't.
std::optional<Area> other_place(const std::vector<cv::Rect>& changed, const std::vector<BoundBox>& lines,
                                const std::string& typed)
{
    for (const BoundBox& line : lines) {
        const std::string text = text_of(words_of({line}, [&](const cv::Rect& word) {
            return std::ranges::any_of(changed,
                                       [&](const cv::Rect& thing) { return !(word & thing).empty(); });
        }));
        if (shows(text, typed))
            return line;
    }
    return {};
}

// The same for a text that nobody shall read, or can read, as a single letter.
std::optional<Area> other_place(const std::vector<cv::Rect>& changed, std::size_t letters)
{
    constexpr int NARROW_LETTER = 3; // pixels
    for (const cv::Rect& thing : changed)
        if (thing.height <= LINE_HEIGHT && thing.width >= NARROW_LETTER * static_cast<int>(letters))
            return Area(thing.x, thing.y, thing.br().x, thing.br().y);
    return {};
}

// Those of a password, which are thicker than any line of a letter and may touch each other. The first and
// the last may touch the frame.
bool has_dots(const cv::Mat& field, std::size_t letters)
{
    const cv::Rect inside = without_frame(field);
    if (inside.width <= 0 || inside.height <= 0)
        return false;
    cv::Mat thick;
    cv::erode(drawn_pixels(field(inside)), thick, cv::Mat::ones(3, 3, CV_8U));
    const std::vector<cv::Rect> dots = connected_parts(thick);
    return !dots.empty() && dots.size() + 2 >= letters && std::ranges::all_of(dots, [&](const cv::Rect& dot) {
        return std::abs(dot.width - dot.height) <= 2 && std::abs(dot.width - dots[0].width) <= 2;
    });
}

// `advice` is one more sentence, with a blank before it.
[[noreturn]] void throw_unshown(const SearchTarget& target, const std::string& shown = "",
                                const std::string& advice = "")
{
    if (shown.empty())
        throw RuntimeError(target.text_form() +
                           " doesn't show the text. It may be disabled or read-only, or take no such text. "
                           "Where typed text never shows, give per_char_sleep_time." +
                           advice);
    throw RuntimeError(
        fmt::format("{} doesn't show the text, but {}. It may be full, disabled or read-only, or take "
                    "no such text: type dates and numbers as it writes them.{}",
                    target.text_form(), printed(shown), advice));
}

void check_elsewhere(const SearchTarget& target, const std::optional<Area>& other)
{
    if (other)
        throw RuntimeError(fmt::format("The text went into another field, at {}. {} may be disabled.",
                                       other->center_point().text_form(), target.text_form()));
}

// What has changed around a field.
std::vector<cv::Rect> changed_around(const cv::Rect& field, cv::Mat changed)
{
    changed(field).setTo(0);
    std::vector<cv::Rect> things = changed_things(changed);
    std::erase_if(things, std::bind_front(is_background, changed));
    return things;
}

// They are paler than a text.
bool is_hint(const Screen& now, const cv::Rect& shown, const Screen& typed, const cv::Rect& text,
             const BoundBox& field)
{
    constexpr double OF_TEXT = 0.8;
    const auto contrast = [](const Screen& screen, const cv::Rect& place) {
        cv::Mat grey;
        cv::cvtColor(screen.image()(place), grey, cv::COLOR_BGR2GRAY);
        double least = 0, greatest = 0;
        cv::minMaxLoc(grey, &least, &greatest);
        return greatest - least;
    };
    return !text.empty() && !has_marked_text(typed, now, field) &&
           contrast(now, shown) < OF_TEXT * contrast(typed, text);
}

// The window may have closed, or show something else.
bool is_still_there(ServiceFactory& services, const Screen& before, const Screen& now, const BoundBox& field,
                    const SearchTarget& target)
{
    const cv::Rect place = rect_of(field);
    if (target.area())
        return !shows_text(differing_pixels(before.image()(place), now.image()(place)));
    return std::ranges::any_of(
        services.search_object_service()->process_search_object(now, target, true, true),
        [&](const BoundBox& found) { return (rect_of(found) & place).area() > 0.8 * place.area(); });
}

bool shows_secret(const Screen& screen, const cv::Rect& place)
{
    return std::ranges::any_of(logging::secret_places(screen),
                               [&](const Area& secret) { return !(rect_of(secret) & place).empty(); });
}

// A field for a few letters may be full behind the blank of "10 l", which no picture shows. One for numbers
// leaves the blank out, too.
bool is_cut_at_blank(ServiceFactory& services, const cv::Rect& place, const std::string& shown,
                     const std::string& text)
{
    const std::size_t blank = text.rfind(' ');
    if (blank == text.npos || blank + 1 == text.size() || shown != text.substr(0, blank))
        return false;
    services.image_collector_service()->begin_input(); // or the field would seem to change by itself
    return has_focus(*services.image_collector_service(), place) &&
           services.device_service()->copy_line().ends_with(' ');
}

// A field of one line is read. Where that doesn't show the text, its own text is copied: some signs are
// misread.
void check_line(ServiceFactory& services, const Screen& before, const BoundBox& field,
                const SearchTarget& target, const std::string& text, const Screen& former)
{
    const cv::Rect place = rect_of(field, MARGIN) & cv::Rect({}, before.image().size());
    const auto image_collector = services.image_collector_service();
    const Screen& last = former.empty() || !has_other_text(before, former, field) ? before : former;
    const std::string held = line_in(lines_on(services, last), place).text;
    // What stands at the right end may be arrows, so that has to be read.
    const bool is_added = !former.empty() && (holds_text(last, field) || !letters_and_digits(held).empty());
    const std::string all = is_added ? held + text : text;
    const auto is_typed = [&](const std::string& shown) {
        return is_added ? shows_added(shown, held, text) : shows_typed(shown, text, held);
    };
    const bool held_secret = shows_secret(last, place);
    const auto may_be_told = [&](const std::string& shown) {
        return !held_secret || (!is_added && shown != held);
    };
    const auto throw_for = [&](const std::string& now) {
        const bool is_lost = !is_added && !held_secret && !held.empty() && now != held;
        throw_unshown(target, may_be_told(now) ? now : "",
                      is_added  ? " To replace what it held before, use clear_and_type."
                      : is_lost ? fmt::format(" It held {} before.", printed(held))
                                : "");
    };
    const double start = monotonic_time();
    std::string shown;
    for (const bool is_late : {false, true}) {
        Screen now;
        std::vector<BoundBox> lines;
        bool is_full = false;
        double patience = 0;
        do {
            tarvik_sleep(now.empty() ? 0 : is_late ? PAUSE : SHORT_PAUSE);
            now = image_collector->get_current_screen();
            if (now.image().size() != before.image().size())
                return;
            lines = lines_on(services, now);
            const ShownLine line = line_in(lines, place);
            shown = line.text;
            is_full = line.fills(place);
            if (is_typed(shown) && is_cut_at_blank(services, place, shown, all))
                throw_unshown(target, may_be_told(shown) ? shown : "");
            if (is_typed(shown) || (is_full && is_end_of(shown, all)) ||
                (letters_and_digits(shown).empty() &&
                 has_dots(now.image()(place), to_code_points(text).size())))
                return;
            const bool may_end_with_cursor =
                !shown.empty() && is_typed(std::string(shown.begin(), shown.end() - 1));
            patience = is_late ? PATIENCE : may_end_with_cursor ? BLINK : TIME_TO_SHOW;
        } while (monotonic_time() < start + patience);

        image_collector->begin_input(); // or the field would seem to change by itself
        const bool is_blinking = has_focus(*image_collector, place),
                   has_end = is_full && has_same_end(shown, all); // the cursor may be behind it, out of sight
        if ((is_blinking || has_end) && may_be_told(shown))
            if (const std::string copied = services.device_service()->copy_line(); !copied.empty()) {
                if (is_typed(copied))
                    return;
                throw_for(copied);
            }
        const cv::Mat changed = differing_pixels(before.image(), now.image());
        const bool is_focused = is_blinking || cv::countNonZero(changed(place)) > 0,
                   is_as_before = !shows_text(differing_pixels(last.image()(place), now.image()(place)));
        if (!is_as_before && !is_blank(changed(place), now.image()(place)) &&
            (letters_and_digits(shown).empty() || may_be_misread(shown, all) || is_end_of(shown, all) ||
             (is_added && is_full && shows_added(shown, "", text))))
            return; // as far as anybody can tell
        const auto other = other_place(changed_around(place, changed), lines, letters_and_digits(text));
        if (!is_focused)
            check_elsewhere(target, other);
        else if (shown.empty() ? has_new_words(changed, lines, lines_on(services, before))
                               : is_as_before && other)
            return; // the field has passed it on
    }
    throw_for(shown);
}

// Nobody shall read a secret, and an area may show another part of its text: any that is new counts.
void check_by_pictures(ServiceFactory& services, const Screen& before, const BoundBox& field,
                       const SearchTarget& target, const MaybeSecret& text, const Screen& former)
{
    const std::string typed = letters_and_digits(text.plain_text());
    if (typed.empty())
        return;
    const cv::Rect place = rect_of(field, MARGIN) & cv::Rect({}, before.image().size());
    const auto image_collector = services.image_collector_service();
    const double start = monotonic_time();
    for (; monotonic_time() < start + PATIENCE;
         tarvik_sleep(monotonic_time() < start + TIME_TO_SHOW ? SHORT_PAUSE : PAUSE)) {
        const Screen now = image_collector->get_current_screen();
        if (now.image().size() != before.image().size())
            return;
        const cv::Mat changed = differing_pixels(before.image(), now.image());
        const bool is_empty = is_blank(changed(place), now.image()(place));
        const bool is_as_before =
            !former.empty() && !shows_text(differing_pixels(former.image()(place), now.image()(place)));
        if (shows_text(changed(place)) && !is_as_before && (text.is_secret() || !is_empty) &&
            !has_marked_text(before, now, field)) // where it can't be cleared
            return;
        if (is_as_before || monotonic_time() < start + TIME_TO_SHOW)
            continue;

        // Nothing has changed in the field, so the picture without the secret will do.
        const std::vector<BoundBox> lines = lines_on(services, text.is_secret() ? before : now);
        const std::string held = text_of(words_in(lines, place));
        if (held.empty() ? !is_empty : shows(held, typed))
            return; // it can't be read, or is the same as before
        const bool is_focused = cv::countNonZero(changed(place)) > 0 || has_focus(*image_collector, place);
        if (const auto elsewhere = changed_around(place, changed);
            !is_focused && (held.empty() || !text.is_secret()))
            check_elsewhere(target, text.is_secret()
                                        ? other_place(elsewhere, to_code_points(text.plain_text()).size())
                                        : other_place(elsewhere, lines, typed));
        if (held.empty() &&
            (text.is_secret() || (is_focused && has_new_words(changed, lines, lines_on(services, before)))))
            return; // it hides the text, or has passed it on
    }
    throw_unshown(target);
}

}

void check_cleared_place(ServiceFactory& services, const Screen& before, const BoundBox& field,
                         const SearchTarget& target)
{
    const auto image_collector = services.image_collector_service();
    for (const double end = monotonic_time() + PATIENCE_WITH_KEYS;
         has_marked_text(before, image_collector->get_current_screen(), field); tarvik_sleep(PAUSE))
        if (monotonic_time() > end)
            throw RuntimeError(target.text_form() + " can't be changed: its text is still there.");
}

std::string text_in(ServiceFactory& services, const Screen& screen, const BoundBox& field)
{
    return line_in(lines_on(services, screen), rect_of(field, MARGIN)).text;
}

bool has_text_cursor(ServiceFactory& services, const BoundBox& field)
{
    return has_focus(*services.image_collector_service(), rect_of(field));
}

bool is_filled_by_click(ServiceFactory& services, const Screen& before, const Screen& now,
                        const BoundBox& field)
{
    return now.image().size() == before.image().size() && !holds_text(before, field) &&
           holds_text(now, field) &&
           !text_of(words_in(lines_on(services, now), rect_of(field, MARGIN))).empty();
}

void check_typed_place(ServiceFactory& services, const Screen& before, const BoundBox& field,
                       const SearchTarget& target, const MaybeSecret& text, const Screen& former)
{
    if (!former.empty() && former.image().size() != before.image().size())
        return;
    const bool is_area =
        !is_one_line(field) &&
        (field.label != TarvikCoreElementLabels::INPUT_ELEMENT ||
         has_several_lines(lines_on(services, services.image_collector_service()->get_current_screen()),
                           rect_of(field)));
    if (text.is_secret() || is_area)
        check_by_pictures(services, before, field, target, text, former);
    else if (!trim(text.plain_text()).empty())
        check_line(services, before, field, target, text.plain_text(), former);
}

void check_entered_place(ServiceFactory& services, const Screen& before, const Screen& typed,
                         const BoundBox& field, const SearchTarget& target, const std::string& text,
                         const Screen& former)
{
    if (typed.image().size() != before.image().size())
        return;
    const cv::Rect place = rect_of(field, MARGIN) & cv::Rect({}, before.image().size());
    const auto image_collector = services.image_collector_service();
    const std::string held = line_in(lines_on(services, before), place).text,
                      all = former.empty() ? text : held + text;
    std::string shown;
    for (const double end = monotonic_time() + TIME_TO_SHOW; monotonic_time() < end; tarvik_sleep(PAUSE)) {
        const Screen now = image_collector->get_current_screen();
        if (now.image().size() != typed.image().size() ||
            !shows_text(differing_pixels(typed.image()(place), now.image()(place))))
            return;
        const ShownLine line = line_in(lines_on(services, now), place);
        shown = line.text;
        const bool is_full = line.fills(place);
        if (shown.empty() || shows_entered(shown, held, text) ||
            (is_full && (is_end_of(shown, all) || is_start_of(shown, all))) ||
            is_hint(now, line.place, typed, line_in(lines_on(services, typed), place).place, field) ||
            !is_still_there(services, before, now, field, target))
            return;
    }
    image_collector->begin_input();
    const bool held_secret = shows_secret(before, place);
    if (!held_secret && has_focus(*image_collector, place)) {
        if (const std::string copied = services.device_service()->copy_line(); !copied.empty())
            shown = copied;
        if (shows_entered(shown, held, text))
            return;
    } else if (may_be_misread(shown, all)) {
        return;
    }
    throw RuntimeError(fmt::format(
        "{} has not kept the text, and shows {}. It may have a limit, or take such a text only in the form "
        "in which it writes it.",
        target.text_form(),
        shown == held ? "its former one again"
        : held_secret ? "another one"
                      : printed(shown)));
}

}
