#include "local_cloud/words.h"

#include "local_cloud/boxes.h"
#include "tarvik/base/text.h"

#include <climits>
#include <cmath>
#include <unicode/uchar.h>

namespace tarvik::local_cloud {
namespace {

struct PlacedLetter
{
    std::string text;
    double confidence;  // of its word
    double left, right; // columns of the screen, roughly
    bool after_space;
    bool joins_the_last; // a letter or digit behind another belongs to its word
    bool certainly;      // because the word is known

    double middle() const { return (left + right) / 2; }
};

bool is_alphanumeric(const std::string& letter)
{
    std::u32string text = to_code_points(letter);
    return !text.empty() && u_isalnum(text.front());
}

bool is_digit(const std::string& letter)
{
    return letter.size() == 1 && letter[0] >= '0' && letter[0] <= '9';
}

std::vector<PlacedLetter> placed_letters(const Reading& reading, const LinePicture& picture)
{
    std::vector<PlacedLetter> found;
    for (const ReadWord& word : reading.words)
        for (std::size_t i = 0; i < word.letters.size(); ++i) {
            const Letter& letter = word.letters[i];
            bool joins = i > 0 && is_alphanumeric(letter.text) && is_alphanumeric(word.letters[i - 1].text);
            found.push_back({letter.text, word.confidence, picture.column_on_screen(letter.left),
                             picture.column_on_screen(letter.right), i == 0, joins, word.known});
        }
    return found;
}

std::vector<bool> inked_columns(const TextLine& line, const Ink& ink)
{
    std::vector<bool> inked(line.box.width);
    for (int blot : line.blots) {
        const cv::Rect& box = ink.blots[blot].box;
        for (int x = box.x; x < right(box); ++x)
            for (int y = box.y; y < bottom(box) && !inked[x - line.box.x]; ++y)
                inked[x - line.box.x] = ink.labels.at<int>(y, x) == blot + 1;
    }
    return inked;
}

// The recogniser stretches a letter that stands before a space over the one behind it. Then it knows the
// places of the letters before that one badly too, but it knows that they are one word.
void shorten_stretched(std::vector<PlacedLetter>& letters, int line_height)
{
    for (std::size_t i = 1; i < letters.size(); ++i)
        if (PlacedLetter& letter = letters[i - 1]; letter.right > letters[i].left) {
            letter.right = std::max(letter.left, std::min(letters[i].left, letter.left + line_height));
            letter.certainly = true;
        }
}

struct Gap
{
    int begin, end; // columns of the line
    int width() const { return end - begin; }
};

// The widest gap between two letters. The recogniser knows their places only roughly.
Gap gap_between(const PlacedLetter& a, const PlacedLetter& b, const std::vector<bool>& inked, int left)
{
    int from = std::max(0, static_cast<int>(a.middle()) - left);
    int to = std::min<int>(inked.size(), static_cast<int>(std::ceil(b.middle())) - left);
    int between = std::clamp<int>(std::lround((a.right + b.left) / 2) - left, 1, inked.size() - 1);
    Gap widest{between, between};
    for (int x = from; x < to; ++x) {
        int begin = x;
        while (x < to && !inked[x])
            ++x;
        if (x - begin > widest.width())
            widest = {begin, x};
    }
    return widest;
}

// The recogniser overlooks some spaces. They are as wide as those that it saw.
int least_space(const std::vector<PlacedLetter>& letters, const std::vector<Gap>& gaps, int line_height)
{
    const int narrowest = std::max(3, line_height / 5);
    int least = INT_MAX;
    for (std::size_t i = 1; i < letters.size(); ++i)
        if (letters[i].after_space)
            least = std::min(least, std::max(narrowest, gaps[i].width()));
    return least;
}

}

std::vector<Finding> words_of(const Reading& reading, const LinePicture& picture, const TextLine& line,
                              const Ink& ink)
{
    std::vector<PlacedLetter> letters = placed_letters(reading, picture);
    std::vector<bool> inked = inked_columns(line, ink);
    shorten_stretched(letters, line.box.height);
    std::vector<Gap> gaps{{0, 0}}; // before each letter
    for (std::size_t i = 1; i < letters.size(); ++i)
        gaps.push_back(gap_between(letters[i - 1], letters[i], inked, line.box.x));
    int space = least_space(letters, gaps, line.box.height);
    const int unit_space = std::max(3, line.box.height / 3); // overlooked in most texts such as "12 m"

    std::vector<Finding> words;
    for (std::size_t begin = 0, end = 0; begin < letters.size(); begin = end) {
        std::string text = letters[begin].text;
        auto continues = [&](std::size_t i) {
            if (is_digit(letters[i - 1].text) && !is_digit(letters[i].text) && gaps[i].width() >= unit_space)
                return false;
            return letters[i].joins_the_last && (letters[i].certainly || gaps[i].width() < space);
        };
        for (end = begin + 1; end < letters.size() && continues(end); ++end)
            text += letters[end].text;
        int left = std::min(gaps[begin].end, line.box.width - 1);
        int right = end < letters.size() ? gaps[end].begin : line.box.width;
        words.push_back({.label = TarvikCoreElementLabels::TEXT_ELEMENT,
                         .box = {line.box.x + left, line.box.y, std::max(1, right - left), line.box.height},
                         .score = letters[begin].confidence / 100,
                         .text = text});
    }
    return words;
}

}
