#include "tarvik/robot/actions/text_places.h"

#include "tarvik/search/objects.h"
#include "tarvik/text/normalize.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <map>

namespace tarvik {

namespace {

using Boxes = std::vector<BoundBox>;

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

BoundBox place_for_cursor(SearchObjectService& search, const Screen& screen, const BoundBox& control)
{
    const BoundBox field = control.label == TarvikCoreElementLabels::TEXT_AREA_ELEMENT
                               ? last_line(search, screen, control)
                               : control;
    const Boxes buttons = buttons_in(search, screen, field), words = words_in(search, screen, field, buttons);
    const auto first = std::ranges::find_if(words, has_letter_or_digit);
    if (first == words.end())
        return widest_gap(field, buttons);
    int end = first->x_max;
    const auto is_edge_of_button = [&](const BoundBox& word) {
        return word.text == "|" && std::ranges::any_of(buttons, [&](const Area& button) {
                   const int gap = button.x_min - word.x_max;
                   return gap >= 0 && gap <= word.height();
               });
    };
    for (const BoundBox& word : std::ranges::subrange(first, words.end())) {
        if (is_edge_of_button(word))
            continue;
        // A unit at the other end isn't part of the text, nor is a sign that stands alone.
        const int gap = has_letter_or_digit(word) ? 2 * word.height() : word.height() / 3;
        if (word.x_min - end <= gap)
            end = std::max(end, word.x_max);
    }
    return part_of(field, std::min(end, field.x_max - 2), end + 2); // the last letter may be a narrow one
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
