/*
 * Cuts the placed letters of one line into words with boxes. The narrowest gap that counts as a
 * space is taken from the whole line first; then one pass lengthens each word until a letter does
 * not join the last one, the gap is too wide, or a unit follows a number. Each word starts where
 * the one before ended, so no letter is lost or used twice.
 */
#include "local_cloud/words.h"

#include <climits>

namespace tarvik::local_cloud {
namespace {

int gap_before(const std::vector<PlacedLetter>& letters, std::size_t i)
{
    return letters[i].left - letters[i - 1].right;
}

// The recogniser overlooks some spaces. They are as wide as those that it saw.
int least_space(const std::vector<PlacedLetter>& letters, int line_height)
{
    const int narrowest = std::max(3, line_height / 5);
    // Stays so where no space was seen: then no width of a gap parts the letters, apart from the
    // one between a digit and a unit.
    int least = INT_MAX;
    for (std::size_t i = 1; i < letters.size(); ++i)
        if (letters[i].after_space)
            least = std::min(least, std::max(narrowest, gap_before(letters, i)));
    return least;
}

}

std::vector<Finding> words_of(const std::vector<PlacedLetter>& letters, const TextLine& line)
{
    int space = least_space(letters, line.box.height);
    const int unit_space = std::max(3, line.box.height / 3); // overlooked in most texts such as "12 m"
    std::vector<Finding> words;
    for (std::size_t begin = 0, end = 0; begin < letters.size(); begin = end) {
        std::string text = letters[begin].text;
        auto continues = [&](std::size_t i) {
            if (is_digit(letters[i - 1]) && !is_digit(letters[i]) && gap_before(letters, i) >= unit_space)
                return false;
            return letters[i].joins_the_last && (letters[i].certainly || gap_before(letters, i) < space);
        };
        for (end = begin + 1; end < letters.size() && continues(end); ++end)
            text += letters[end].text;
        int left = std::min(letters[begin].left, line.box.width - 1), right = letters[end - 1].right;
        words.push_back({.label = TarvikCoreElementLabels::TEXT_ELEMENT,
                         .box = {line.box.x + left, line.box.y, std::max(1, right - left), line.box.height},
                         .score = letters[begin].confidence / 100,
                         .text = text});
    }
    return words;
}

}
