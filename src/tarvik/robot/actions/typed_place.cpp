#include "tarvik/robot/actions/typed_place.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/sleep.h"
#include "tarvik/base/text.h"
#include "tarvik/device/line_break.h"
#include "tarvik/device/text_cursor.h"
#include "tarvik/image/pixels.h"
#include "tarvik/lookup/objects.h"
#include "tarvik/search/elements.h"
#include "tarvik/services/image_collector.h"
#include "tarvik/text/normalize.h"
#include "tarvik/text/similarity.h"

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
constexpr double SHORT_PAUSE = 0.02;
constexpr double PATIENCE = 5, PAUSE = 0.2; // seconds for a slow program to show the text
constexpr double PATIENCE_WITH_KEYS = 2;    // seconds for a text to go
constexpr double BLINK = 0.8;               // seconds, more than a text cursor stays as it is
constexpr double SAME_TEXT = 0.85;          // recognition errs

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

bool has_digits(const std::string& text)
{
    return std::ranges::any_of(text, [](unsigned char sign) { return std::isdigit(sign); });
}

// A number that is no other way to write the held one, as 0.5 is for 50 %. Dates may look quite different.
bool is_other_number(const std::string& held, const std::string& typed)
{
    const auto telling = [](std::string text) {
        std::erase_if(text, [](char sign) { return sign < '1' || sign > '9'; });
        return text;
    };
    const std::string before = telling(held), now = telling(typed);
    return typed.find_first_not_of("0123456789.,") == std::string::npos &&
           std::ranges::count_if(typed, [](char sign) { return sign == '.' || sign == ','; }) <= 1 &&
           before.find(now) == std::string::npos && now.find(before) == std::string::npos;
}

// A date with a day, month or year that the held one has not, in whatever order and with however many digits.
bool is_other_date(const std::string& held, const std::string& typed)
{
    if (typed.find_first_not_of("0123456789./-") != typed.npos ||
        std::ranges::count_if(typed,
                              [](char sign) { return !std::isdigit(static_cast<unsigned char>(sign)); }) != 2)
        return false;
    const auto telling = [](std::string text) {
        std::erase_if(text, [](char sign) { return sign < '1' || sign > '9'; });
        std::ranges::sort(text);
        return text;
    };
    const std::string before = telling(held), now = telling(typed);
    return !std::ranges::includes(before, now) && !std::ranges::includes(now, before);
}

// It may show more, or a part of a long text.
bool shows(const std::string& shown, const std::string& typed)
{
    constexpr std::size_t TELLING = 5; // letters
    return shown.find(typed) != std::string::npos ||
           (shown.size() >= TELLING && typed.find(shown) != std::string::npos) ||
           get_jaro_sim(typed, shown) >= SAME_TEXT;
}

bool are_dots(const std::string& shown) // of a password, whatever recognition takes them for
{
    return shown.size() > 2 && shown.find_first_not_of(shown.front()) == std::string::npos;
}

// The words of one line, or of several, for which `is_wanted(place)` holds.
std::string words_of(const std::vector<BoundBox>& lines, auto&& is_wanted)
{
    std::string text;
    for (const BoundBox& line : lines)
        for (const BoundBox& word : line.text_boxes.empty() ? std::vector{line} : line.text_boxes)
            if (word.text_boxes.empty() && is_wanted(rect_of(word))) // phrases stand beside their words
                text += word.text;
    return text;
}

std::string text_of(const std::vector<BoundBox>& lines, auto&& is_wanted)
{
    return letters_and_digits(words_of(lines, is_wanted));
}

std::vector<BoundBox> lines_on(ServiceFactory& services, const Screen& screen)
{
    std::vector<BoundBox> lines = services.search_object_service()->find_elements_by_text(screen, Text());
    std::ranges::sort(lines, {}, &BoundBox::y_min);
    return lines;
}

std::string text_in(const std::vector<BoundBox>& lines, const cv::Rect& place)
{
    return text_of(lines, [&](const cv::Rect& word) { return (word & place) == word; });
}

std::string held_text(ServiceFactory& services, const Screen& screen, const BoundBox& field)
{
    return text_in(lines_on(services, screen), rect_of(field, MARGIN));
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
    return thing.width <= WIDEST && thing.x >= width - REACH && width > 2 * REACH;
}

// Whether the text is so narrow that some of it may be missing.
bool seems_short(const std::string& typed, const cv::Mat& changed, const cv::Mat& field)
{
    constexpr double LEAST_LETTER = 0.6, LEAST_DIGIT = 0.8; // widths, in heights of the text
    const cv::Rect inside = without_frame(field);
    if (inside.width <= 0 || inside.height <= 0)
        return false;
    int width = 0, height = 0;
    for (const cv::Rect& thing : changed_things(changed(inside) & drawn_pixels(field(inside))))
        if (!is_arrow(thing, inside.width)) {
            width += thing.width;
            height = std::max(height, thing.height);
        }
    double least = 0;
    for (const unsigned char sign : typed)
        least += std::isdigit(sign) ? LEAST_DIGIT : LEAST_LETTER;
    return width < least * height;
}

// Whether only the first part of what was typed has got behind the former text, as into a field that takes no
// more letters. The end of a number or a unit may be left out on purpose.
bool is_cut(const std::string& former, const std::string& held, const std::string& typed,
            const std::string& plain)
{
    constexpr std::size_t TELLING = 3, LEAST_LOST = 2; // letters
    const bool is_number =
        plain.find_first_not_of("0123456789.,+- ") == plain.npos && plain.find_first_of(".,") != plain.npos;
    if (is_number || held.ends_with(typed) ||
        (held.find(typed) != held.npos && former.find(typed) == former.npos))
        return false;
    const std::string end = former.substr(former.size() - std::min(former.size(), TELLING));
    for (std::size_t size = 1; size + LEAST_LOST <= typed.size(); ++size) {
        const std::string part = typed.substr(0, size), rest = typed.substr(size);
        const bool is_unit = part.find_first_not_of("0123456789") == part.npos && !has_digits(rest);
        if (!is_unit && (held == part || (!end.empty() && held.ends_with(end + part))))
            return true;
    }
    return false;
}

// Whether what is new in a field may be the text. The rest of a former one is shorter, and may have moved.
bool may_hold(const std::string& typed, const cv::Mat& changed, const cv::Mat& field)
{
    constexpr int NARROW_LETTER = 4, NARROW_DIGIT = 6; // pixels, with the gap to the next one
    const cv::Rect inside = without_frame(field);
    if (inside.width <= 0 || inside.height <= 0)
        return true;
    int width = 0, least = 0;
    for (const cv::Rect& thing : changed_things(changed(inside) & drawn_pixels(field(inside))))
        width += is_arrow(thing, inside.width) ? 0 : thing.width;
    for (const unsigned char sign : typed)
        least += std::isdigit(sign) ? NARROW_DIGIT : NARROW_LETTER;
    return width >= least || 2 * width >= inside.width;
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
    for (const double end = monotonic_time() + BLINK; monotonic_time() < end; tarvik_sleep(PAUSE)) {
        const Screen next = image_collector.get_current_screen();
        if (next.image().size() != first.image().size() ||
            cv::countNonZero(differing_pixels(first.image()(place), next.image()(place))) > 0)
            return true;
    }
    return false;
}

[[noreturn]] void throw_as_before(const SearchTarget& target)
{
    throw RuntimeError(target.text_form() +
                       " has taken no text: it looks as before. It may be full, disabled or "
                       "read-only. To replace its text, use clear_and_type.");
}

// Where the text shows instead of the field; nothing when it doesn't.
std::optional<Area> other_place(const std::vector<cv::Rect>& changed, const std::vector<BoundBox>& lines,
                                const std::string& typed)
{
    for (const BoundBox& line : lines) {
        const std::string text = text_of({line}, [&](const cv::Rect& word) {
            return std::ranges::any_of(changed,
                                       [&](const cv::Rect& thing) { return !(word & thing).empty(); });
        });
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

void check_added_signs(ServiceFactory& services, const Screen& before, const BoundBox& field,
                       const SearchTarget& target, const MaybeSecret& text)
{
    const std::string& plain = text.plain_text();
    const cv::Rect inside = rect_of(field, -MARGIN) & cv::Rect({}, before.image().size());
    if (inside.empty() || !letters_and_digits(plain).empty() ||
        std::ranges::all_of(plain, [](unsigned char sign) { return std::isspace(sign); }))
        return;
    const auto image_collector = services.image_collector_service();
    const double end = monotonic_time() + PATIENCE;
    for (double same = monotonic_time(); monotonic_time() < same + 2 * BLINK; tarvik_sleep(PAUSE / 4)) {
        const Screen after = image_collector->get_current_screen();
        if (after.image().size() != before.image().size())
            return;
        const cv::Mat changed = differing_pixels(before.image()(inside), after.image()(inside));
        if (!std::ranges::all_of(changed_things(changed), std::bind_front(is_background, changed)))
            return;
        if (cv::countNonZero(changed) > 0)
            continue; // by a text cursor, which goes again, or a sign that looks like one
        same = monotonic_time();
        if (same > end)
            throw_as_before(target);
    }
}

bool has_text_cursor(ServiceFactory& services, const BoundBox& field)
{
    return has_focus(*services.image_collector_service(), rect_of(field));
}

bool shows_number(ServiceFactory& services, const BoundBox& field, const std::string& number)
{
    const cv::Rect place = rect_of(field, MARGIN);
    const auto image_collector = services.image_collector_service();
    for (const double end = monotonic_time() + PATIENCE_WITH_KEYS;; tarvik_sleep(PAUSE)) {
        const std::string held = words_of(lines_on(services, image_collector->get_current_screen()),
                                          [&](const cv::Rect& word) { return (word & place) == word; });
        if (held == number || monotonic_time() > end)
            return held == number;
    }
}

bool is_filled_by_click(ServiceFactory& services, const Screen& before, const Screen& now,
                        const BoundBox& field)
{
    return now.image().size() == before.image().size() && !holds_text(before, field) &&
           holds_text(now, field) && !held_text(services, now, field).empty();
}

void check_typed_place(ServiceFactory& services, const Screen& before, const BoundBox& field,
                       const SearchTarget& target, const MaybeSecret& text, const Screen& former,
                       double time_to_show)
{
    const std::string typed = letters_and_digits(text.plain_text());
    if (typed.empty())
        return;
    const cv::Rect place = rect_of(field, MARGIN) & cv::Rect({}, before.image().size());
    const bool is_readable = !text.is_secret() && typed.size() > 1;
    const auto image_collector = services.image_collector_service();
    const auto lines_before = [&] {
        return services.search_object_service()->find_elements_by_text(before, Text());
    };
    const bool has_former = !former.empty() && is_readable && holds_text(former, field);
    const double start = monotonic_time(), end = start + PATIENCE;
    for (;; tarvik_sleep(monotonic_time() < start + time_to_show ? SHORT_PAUSE : PAUSE)) {
        const Screen after = image_collector->get_current_screen();
        if (after.image().size() != before.image().size())
            return;
        const cv::Mat changed = differing_pixels(before.image(), after.image()), in_field = changed(place);
        const bool is_as_before = !former.empty() && former.image().size() == after.image().size() &&
                                  !shows_text(differing_pixels(former.image()(place), after.image()(place)));
        const bool has_changed = shows_text(in_field) && !is_as_before &&
                                 !has_marked_text(before, after, field); // where it can't be cleared
        const bool may_be_cut = has_changed && is_readable && is_one_line(field) &&
                                (has_former || seems_short(typed, in_field, after.image()(place)));
        if (may_be_cut && is_cut(has_former ? held_text(services, former, field) : "",
                                 held_text(services, after, field), typed, text.plain_text())) {
            if (monotonic_time() < end)
                continue;
            if (!has_focus(*image_collector, place))
                return; // it may show the beginning of a long text
            throw RuntimeError(target.text_form() +
                               " has taken only a part of the text. It may be full. To replace what it held "
                               "before, use clear_and_type.");
        }
        if (has_changed && (!is_readable || may_hold(typed, in_field, after.image()(place))))
            return;
        if (monotonic_time() < start + time_to_show)
            continue;
        const cv::Rect inside = without_frame(in_field); // small ones have hardly more than their frame
        const bool has_other_text = has_changed && (inside.empty() || shows_text(in_field(inside)));
        const bool is_untouched = cv::countNonZero(in_field) == 0;
        const bool is_empty = is_blank(in_field, after.image()(place));
        changed(place).setTo(0);
        std::vector<cv::Rect> elsewhere = changed_things(changed);
        std::erase_if(elsewhere, std::bind_front(is_background, changed));

        // Nobody shall read a secret. But nothing has changed in the field, so the picture without it will
        // do.
        const std::vector<BoundBox> lines = lines_on(services, is_readable ? after : before);
        const std::string held = text_in(lines, place);
        const bool is_held = shows(held, typed) || are_dots(held);
        if (is_as_before && (is_held || elsewhere.empty()) && has_focus(*image_collector, place)) {
            if (monotonic_time() < end)
                continue;
            throw_as_before(target);
        }
        if (is_held)
            return; // the same as before
        if (held.empty() && !is_empty)
            return; // it can't be read
        const bool is_focused = !is_untouched || has_focus(*image_collector, place);
        if (is_focused && held.empty() && (!is_readable || has_new_words(changed, lines, lines_before())))
            return; // it hides the text, or has passed it on
        if (auto other = is_readable    ? other_place(elsewhere, lines, typed)
                         : held.empty() ? other_place(elsewhere, to_code_points(text.plain_text()).size())
                                        : std::nullopt) {
            if (is_focused)
                return;
            throw RuntimeError(fmt::format("The text went into another field, at {}. {} may be disabled.",
                                           other->center_point().text_form(), target.text_form()));
        }

        if (held.empty() && !is_readable)
            return;
        if (!held.empty() && has_other_text && has_digits(typed) == has_digits(held))
            return; // it may be misread
        if (has_digits(typed) && has_digits(held) && !is_other_number(held, text.plain_text()) &&
            !is_other_date(held, text.plain_text()))
            return; // numbers and dates may be written in another way
        if (monotonic_time() > end)
            throw RuntimeError(
                has_other_text
                    ? target.text_form() + " has not taken the text, and its former one is gone. The text "
                                           "may be too long for it, or of another kind than it takes."
                    : target.text_form() +
                          " doesn't show the text. It may be disabled or read-only, or take no such "
                          "text. Where typed text never shows, give per_char_sleep_time.");
    }
}

}
