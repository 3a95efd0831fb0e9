#include "tarvik/geometry/plain_text.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/text.h"
#include "tarvik/text/characters.h"

#include <algorithm>

namespace tarvik {

namespace {

constexpr double NARROWEST_BLANK = 0.29; // on a picture, in heights of the line

using Words = std::vector<BoundBox>;

bool is_sign(const BoundBox& word)
{
    return std::ranges::none_of(to_code_points(word.text), is_alphanumeric);
}

bool is_point_in_number(const Words& words, std::size_t i)
{
    if (i == 0 || i + 1 == words.size() || (words[i].text != "." && words[i].text != ","))
        return false;
    const std::string &left = words[i - 1].text, &right = words[i + 1].text;
    return !left.empty() && ascii::is_digit(left.back()) && !right.empty() && ascii::is_digit(right.front());
}

// In some fonts a point has much room on both sides. Only what one side has more than the other is a blank.
int room_before(const Words& words, std::size_t i)
{
    auto room = [&](std::size_t right) { return std::max(words[right].x_min - words[right - 1].x_max, 0); };
    if (is_point_in_number(words, i))
        return room(i) - room(i + 1);
    return is_point_in_number(words, i - 1) ? room(i) - room(i - 1) : room(i);
}

bool has_blank_before(const Words& words, std::size_t i, int line_height)
{
    const BoundBox &left = words[i - 1], &right = words[i];
    if (const Value* note = right.extra_data.find(FOLLOWS_BLANK))
        return note->truth();
    const bool is_same_line =
        right.y_min < left.y_max && left.y_min < right.y_max && left.x_min < right.x_min;
    return !is_same_line || !(is_sign(left) || is_sign(right)) ||
           room_before(words, i) >= NARROWEST_BLANK * line_height;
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
