#include "local_cloud/texts/unread.h"

#include <algorithm>
#include <cstdlib>

namespace tarvik::local_cloud {
namespace {

// Side by side, on one foot and as high, as digits are and icons are not. The round ends of a sign stand
// beside its digits, too, but on another ground.
bool stand_like_digits(const cv::Rect& a, const cv::Rect& b)
{
    const int gap = -common_width(a, b);
    return gap >= -2 && gap <= std::max(2, a.height / 4) && std::abs(a.y - b.y) <= 1 &&
           std::abs(bottom(a) - bottom(b)) <= 1 && 6 * b.width >= b.height && b.width <= b.height;
}

}

std::vector<int> unread_digits(const TextLine& line, const std::vector<Finding>& words, const Ink& ink,
                               const std::vector<bool>& read)
{
    auto is_number = [](const Finding& word) {
        return word.text.find_first_not_of("0123456789") == std::string::npos;
    };
    std::vector<cv::Rect> digits;
    for (const Finding& word : words)
        if (is_number(word))
            for (int blot : line.blots)
                if (contains(line.box, ink.blots[blot].box) && // unlike the border of a selection
                    common_width(ink.blots[blot].box, word.box) > 0 &&
                    2 * ink.blots[blot].box.height > word.box.height)
                    digits.push_back(ink.blots[blot].box);
    std::vector<int> found;
    for (int i = 0; i < static_cast<int>(ink.blots.size()) && !digits.empty(); ++i)
        if (!read[i] && ink.blots[i].ground == line.ground &&
            std::ranges::any_of(
                digits, [&](const cv::Rect& digit) { return stand_like_digits(digit, ink.blots[i].box); }))
            found.push_back(i);
    return found;
}

}
