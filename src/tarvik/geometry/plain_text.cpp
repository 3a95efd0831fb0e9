#include "tarvik/geometry/plain_text.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/text.h"
#include "tarvik/text/characters.h"

#include <algorithm>

namespace tarvik {

namespace {

// On a picture, in heights of the line, as measured on some hundred screens.
constexpr double NARROWEST_BLANK = 0.25, BLANK_BEFORE_CLOSING_SIGN = 0.45, BLANK_BEHIND_CLOSING_SIGN = 0.13,
                 BLANK_BEHIND_POINT = 0.3;

using Words = std::vector<BoundBox>;

bool is_sign(const BoundBox& word)
{
    return std::ranges::none_of(to_code_points(word.text), is_alphanumeric);
}

// One that follows its word without a blank.
bool is_closing_sign(const BoundBox& word)
{
    return word.text.size() == 1 && std::string_view(".,;:!?)").find(word.text) != std::string_view::npos;
}

bool ends_with_digit(const std::string& text)
{
    return !text.empty() && ascii::is_digit(text.back());
}

bool is_same_line(const BoundBox& left, const BoundBox& right)
{
    return right.y_min < left.y_max && left.y_min < right.y_max && left.x_min < right.x_min;
}

// In front of this word. A point in "178.00" has as much room on both sides, the comma in "May 5, 2027" has
// not.
bool has_blank_before(const Words& words, std::size_t index, double line_height)
{
    const BoundBox &left = words[index - 1], &right = words[index];
    if (const Value* note = right.extra_data.find(FOLLOWS_BLANK))
        return note->truth();
    if (!is_same_line(left, right) || !(is_sign(left) || is_sign(right)))
        return true;
    const double gap = (right.x_min - left.x_max) / line_height;
    if (is_closing_sign(right) || left.text == "(")
        return gap >= BLANK_BEFORE_CLOSING_SIGN;
    if (!is_closing_sign(left))
        return gap >= NARROWEST_BLANK;
    const BoundBox* word = index > 1 && is_same_line(words[index - 2], left) ? &words[index - 2] : nullptr;
    const double room_before = word ? (left.x_min - word->x_max) / line_height : 0;
    const bool is_in_number = left.text == "." && word && ends_with_digit(word->text) &&
                              !right.text.empty() && ascii::is_digit(right.text.front());
    return gap - room_before >= (is_in_number ? BLANK_BEHIND_POINT : BLANK_BEHIND_CLOSING_SIGN);
}

}

std::string plain_text(const BoundBox& box)
{
    Words words; // phrases stand beside them
    std::ranges::copy_if(box.text_boxes, std::back_inserter(words),
                         [](const BoundBox& part) { return part.text_boxes.empty(); });
    if (words.size() < 2)
        return box.text;
    const int height = std::ranges::max(words, {}, &BoundBox::height).height();
    std::string parted, plain;
    for (std::size_t i = 0; i < words.size(); ++i) {
        if (i > 0) {
            parted += ' ';
            if (has_blank_before(words, i, height))
                plain += ' ';
        }
        parted += words[i].text;
        plain += words[i].text;
    }
    return parted == box.text ? plain : box.text; // a control may have a text of its own
}

}
