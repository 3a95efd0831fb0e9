#include "tarvik/geometry/plain_text.h"

#include "tarvik/base/text.h"
#include "tarvik/text/characters.h"

#include <algorithm>

namespace tarvik {

namespace {

constexpr double NARROWEST_BLANK = 0.2; // on a picture, in heights of the line

bool is_sign(const BoundBox& word)
{
    return std::ranges::none_of(to_code_points(word.text), is_alphanumeric);
}

bool has_blank_between(const BoundBox& left, const BoundBox& right, int line_height)
{
    if (const Value* note = right.extra_data.find(FOLLOWS_BLANK))
        return note->truth();
    const bool is_same_line =
        right.y_min < left.y_max && left.y_min < right.y_max && left.x_min < right.x_min;
    return !is_same_line || !(is_sign(left) || is_sign(right)) ||
           right.x_min - left.x_max >= NARROWEST_BLANK * line_height;
}

}

std::string plain_text(const BoundBox& box)
{
    std::vector<BoundBox> words; // phrases stand beside them
    std::ranges::copy_if(box.text_boxes, std::back_inserter(words),
                         [](const BoundBox& part) { return part.text_boxes.empty(); });
    if (words.size() < 2)
        return box.text;
    const int height = std::ranges::max(words, {}, &BoundBox::height).height();
    std::string parted, plain;
    for (std::size_t i = 0; i < words.size(); ++i) {
        if (i > 0) {
            parted += ' ';
            if (has_blank_between(words[i - 1], words[i], height))
                plain += ' ';
        }
        parted += words[i].text;
        plain += words[i].text;
    }
    return parted == box.text ? plain : box.text; // a control may have a text of its own
}

}
