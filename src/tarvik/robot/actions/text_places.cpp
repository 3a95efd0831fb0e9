#include "tarvik/robot/actions/text_places.h"

#include "tarvik/base/text.h"
#include "tarvik/image/pixels.h"
#include "tarvik/search/objects.h"
#include "tarvik/text/normalize.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <map>
#include <opencv2/imgproc.hpp>

namespace tarvik {

namespace {

using Boxes = std::vector<BoundBox>;

constexpr int FRAME = 2;       // pixels
constexpr int NARROW_SIGN = 3; // pixels
constexpr int CURSOR = 4;      // pixels, with some room around it

bool has_letter_or_digit(const BoundBox& word)
{
    return std::ranges::any_of(normalize_string(word.text),
                               [](unsigned char sign) { return std::isalnum(sign) != 0; });
}

BoundBox part_of(const BoundBox& field, int x_min, int x_max)
{
    BoundBox part = field;
    part.x_min = x_min;
    part.x_max = std::max(x_max, x_min + 1);
    return part;
}

// What lies on the row in the middle of the field, from left to right.
Boxes inside(const BoundBox& field, Boxes boxes)
{
    std::erase_if(boxes, [&](const BoundBox& box) {
        const Point centre = box.center_point();
        const int y = field.center_point().y;
        return static_cast<const Area&>(box) == field || centre.x <= field.x_min || centre.x >= field.x_max ||
               box.y_min > y || box.y_max < y || box.width() >= field.width();
    });
    std::ranges::stable_sort(boxes, {}, &BoundBox::x_min);
    return boxes;
}

Boxes buttons_in(SearchObjectService& search, const Screen& screen, const BoundBox& field)
{
    Boxes buttons = search.find_elements_by_text(screen, Button());
    std::ranges::move(search.find_elements_by_text(screen, Input()), std::back_inserter(buttons));
    std::ranges::move(search.find_elements_by_text(screen, Icon()), std::back_inserter(buttons));
    return inside(field, std::move(buttons));
}

Boxes words_in(SearchObjectService& search, const Screen& screen, const BoundBox& field, const Boxes& buttons)
{
    Boxes words;
    for (const BoundBox& line : search.find_elements_by_text(screen, Text()))
        if (line.text_boxes.empty())
            words.push_back(line);
        else
            std::ranges::copy(line.text_boxes, std::back_inserter(words));
    std::erase_if(words, [&](const BoundBox& word) {
        return word.text_type != BBoxExtraConstants::TEXT_TYPE_WORD ||
               std::ranges::any_of(buttons, [&](const Area& button) {
                   return button.x_min <= word.center_point().x && word.center_point().x <= button.x_max;
               });
    });
    return inside(field, std::move(words));
}

// Where the text of a text area ends, the whole area when it has none.
BoundBox last_line(SearchObjectService& search, const Screen& screen, const BoundBox& area)
{
    BoundBox row = area;
    int end = area.y_min;
    for (const BoundBox& line : search.find_elements_by_text(screen, Text()))
        if (line.is_inside(area) && line.y_max > end) {
            row.y_min = line.y_min;
            row.y_max = end = line.y_max;
        }
    return row;
}

// The words that belong together, from the first one with a letter or digit. A unit at the other end isn't
// part of the text, nor is a sign that stands alone there.
Boxes text_among(const Boxes& words, const Boxes& buttons)
{
    const auto first = std::ranges::find_if(words, has_letter_or_digit);
    const auto is_edge_of_button = [&](const BoundBox& word) {
        return word.text == "|" && std::ranges::any_of(buttons, [&](const Area& button) {
                   const int gap = button.x_min - word.x_max;
                   return gap >= 0 && gap <= word.height();
               });
    };
    Boxes text;
    for (const BoundBox& word : std::ranges::subrange(first, words.end()))
        if (text.empty() || (!is_edge_of_button(word) && word.x_min - text.back().x_max <= 2 * word.height()))
            text.push_back(word);
    while (text.size() > 1 && !has_letter_or_digit(text.back()) &&
           text.back().x_min - text[text.size() - 2].x_max > text.back().height() / 3)
        text.pop_back();
    return text;
}

// Where the signs of a word stand, from left to right. Some may touch.
std::vector<cv::Range> signs_of(const Screen& screen, const BoundBox& word)
{
    const cv::Mat drawn = drawn_pixels(crop_image(screen.image(), word));
    std::vector<cv::Range> signs;
    for (int x = 0; x < drawn.cols; ++x) {
        if (cv::countNonZero(drawn.col(x)) == 0)
            continue;
        if (signs.empty() || signs.back().end < word.x_min + x)
            signs.emplace_back(word.x_min + x, word.x_min + x);
        signs.back().end = word.x_min + x + 1;
    }
    if (signs.empty())
        signs.emplace_back(word.x_min, word.x_max);
    return signs;
}

// Where the number ends in "12 kg", "5%" or "100 EUR"; nothing where the text is something else.
std::optional<int> end_before_unit(const Screen& screen, const Boxes& text)
{
    constexpr std::size_t LONGEST_UNIT = 5; // letters
    std::optional<int> end;
    for (const BoundBox& word : text) {
        const std::size_t unit = word.text.find_first_not_of("0123456789.,'+-");
        const std::vector<cv::Range> signs = signs_of(screen, word);
        if (unit != 0)
            end = signs[std::min(unit, signs.size()) - 1].end;
        if (unit == word.text.npos)
            continue;
        const bool is_unit = &word == &text.back() &&
                             to_code_points(word.text.substr(unit)).size() <= LONGEST_UNIT &&
                             word.text.find_first_of("0123456789", unit) == word.text.npos;
        return is_unit ? end : std::nullopt;
    }
    return {};
}

// So that a click may get before its last letter.
bool is_narrow(const std::string& word)
{
    return word.find_last_of("lIi|.,;:!'") == word.size() - 1;
}

// Between the buttons.
BoundBox widest_gap(const BoundBox& field, const Boxes& buttons)
{
    BoundBox widest = part_of(field, field.x_min, field.x_min);
    int begin = field.x_min;
    auto end_gap = [&](int end) {
        if (end - begin > widest.width())
            widest = part_of(field, begin, end);
    };
    for (const BoundBox& button : buttons) {
        end_gap(button.x_min);
        begin = std::max(begin, button.x_max);
    }
    end_gap(field.x_max);
    return widest;
}

}

PlaceForText place_for_text(SearchObjectService& search, const Screen& screen, const BoundBox& control,
                            bool is_number)
{
    const bool is_area = control.label == TarvikCoreElementLabels::TEXT_AREA_ELEMENT;
    const BoundBox field = is_area ? last_line(search, screen, control) : control;
    const Boxes buttons = buttons_in(search, screen, field);
    const Boxes words = words_in(search, screen, field, buttons), text = text_among(words, buttons);
    if (text.empty())
        return {widest_gap(field, buttons), {.is_number = is_number, .is_first = true}};
    if (is_number && !is_area)
        if (const std::optional<int> end = end_before_unit(screen, text))
            return {part_of(field, *end - 2, *end), {.is_number = true, .is_whole = true}};
    const cv::Range sign = signs_of(screen, text.back()).back();
    const auto next =
        std::ranges::find_if(buttons, [&](const Area& button) { return button.x_min >= sign.end; });
    const int room = (next == buttons.end() ? field.x_max : next->x_min) - sign.end;
    const bool has_sign_behind =
        std::ranges::any_of(words, [&](const Area& word) { return word.x_min >= text.back().x_max; });
    // A text cursor behind a text that fills the field may be out of view.
    const int end =
        std::min(room >= 0 && room < CURSOR && !is_area ? sign.end - text.back().height() : sign.end,
                 field.x_max - FRAME);
    return {
        part_of(field, end - 2, end),
        {.is_number = is_number,
         .is_whole = !is_area && (has_sign_behind ? is_number
                                                  : room > field.height() && !is_narrow(text.back().text) &&
                                                        sign.size() >= NARROW_SIGN),
         .fills_area = is_area && control.y_max - field.y_max < 2 * text.back().height()}};
}

BoundBox with_background(const Screen& screen, BoundBox text, int left, int right)
{
    const cv::Mat& image = screen.image();
    constexpr int BEYOND_LETTERS = 3; // pixels, where an edge goes on and a letter doesn't
    const int top = std::max(text.y_min - BEYOND_LETTERS, 0),
              bottom = std::min(text.y_max + BEYOND_LETTERS, screen.height());
    using Colour = std::array<std::uint8_t, 3>;
    auto colour_at = [&](int x, int y) {
        const auto* pixel = image.ptr<std::uint8_t>(y) + x * image.channels();
        return Colour{pixel[0], pixel[1], pixel[2]};
    };
    std::map<Colour, int> counts;
    for (int y = top; y < bottom; ++y)
        for (int x = std::max(text.x_min, 0); x < std::min(text.x_max, screen.width()); ++x)
            ++counts[colour_at(x, y)];
    if (counts.empty())
        return text;
    const Colour background =
        std::ranges::max_element(counts, {}, &std::pair<const Colour, int>::second)->first;
    auto is_background = [&](int x) {
        for (int y = top; y < bottom; ++y)
            if (colour_at(x, y) == background)
                return true;
        return false;
    };
    for (; left > 0 && text.x_min > 0 && is_background(text.x_min - 1); --left)
        --text.x_min;
    for (; right > 0 && text.x_max < screen.width() && is_background(text.x_max); --right)
        ++text.x_max;
    return text;
}

}
