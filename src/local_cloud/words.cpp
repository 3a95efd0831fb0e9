#include "local_cloud/words.h"

#include "local_cloud/boxes.h"
#include "tarvik/base/text.h"

#include <cmath>
#include <unicode/uchar.h>

namespace tarvik::local_cloud {
namespace {

struct Token
{
    std::string text;
    double confidence;
    // Columns of the screen: the outer edges, and the middles of the first and the last letter.
    double left, right, first_middle, last_middle;
};

bool joins(const std::string& letter)
{
    std::u32string text = to_code_points(letter);
    return !text.empty() && u_isalnum(text.front());
}

std::vector<Token> tokens(const Reading& reading, const LinePicture& picture)
{
    std::vector<Token> found;
    for (const ReadWord& word : reading.words) {
        bool open = false;
        for (const Letter& letter : word.letters) {
            double left = picture.column_on_screen(letter.left),
                   right = picture.column_on_screen(letter.right);
            double middle = (left + right) / 2;
            if (open && joins(letter.text)) {
                found.back().text += letter.text;
                found.back().right = right;
                found.back().last_middle = middle;
            } else {
                found.push_back({letter.text, word.confidence, left, right, middle, middle});
            }
            open = joins(letter.text);
        }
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

struct Gap
{
    int begin, end;
};

// The widest gap between two letters. The recogniser knows their places only roughly.
Gap gap_between(const Token& a, const Token& b, const std::vector<bool>& inked, int left)
{
    int from = std::max(0, static_cast<int>(a.last_middle) - left);
    int to = std::min<int>(inked.size(), static_cast<int>(std::ceil(b.first_middle)) - left);
    int between = std::clamp<int>(std::lround((a.right + b.left) / 2) - left, 1, inked.size() - 1);
    Gap widest{between, between};
    for (int x = from; x < to; ++x) {
        int begin = x;
        while (x < to && !inked[x])
            ++x;
        if (x - begin > widest.end - widest.begin)
            widest = {begin, x};
    }
    return widest;
}

}

std::vector<Finding> words_of(const Reading& reading, const LinePicture& picture, const TextLine& line,
                              const Ink& ink)
{
    std::vector<Token> parts = tokens(reading, picture);
    std::vector<bool> inked = inked_columns(line, ink);
    std::vector<Finding> words;
    int begin = 0;
    for (std::size_t i = 0; i < parts.size(); ++i) {
        Gap next{line.box.width, line.box.width};
        if (i + 1 < parts.size())
            next = gap_between(parts[i], parts[i + 1], inked, line.box.x);
        cv::Rect box(line.box.x + begin, line.box.y, next.begin - begin, line.box.height);
        if (box.width > 0)
            words.push_back({.label = TarvikCoreElementLabels::TEXT_ELEMENT,
                             .box = box,
                             .score = parts[i].confidence / 100,
                             .text = parts[i].text});
        begin = next.end;
    }
    return words;
}

}
