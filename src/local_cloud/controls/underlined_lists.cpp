/*
 * Finds lists that drop down by starting from their arrow. From a blot that looks like one it goes
 * to the nearest word on the left, and from there down to the first line under the arrow. If that
 * line spans both with little to spare, the three together make the box of an input element;
 * otherwise the arrow gives nothing.
 */
#include "local_cloud/controls/underlined_lists.h"

#include "local_cloud/pixels/boxes.h"
#include "local_cloud/pixels/colours.h"
#include "local_cloud/pixels/drawing.h"

#include <algorithm>
#include <cstdlib>

namespace tarvik::local_cloud {
namespace {

bool is_arrow(const Ink& ink, int blot, const GlyphBook& book, double scale)
{
    constexpr int LEAST_WIDTH = 6, GREATEST_WIDTH = 16;
    constexpr double LIKENESS = 0.7;
    const cv::Rect& box = ink.blots[blot].box;
    // An arrow is flat: at a width of 12 it may be 9 high. Labels are the index plus 1, so the
    // comparison cuts out this blot alone, without others that reach into its box.
    return box.width >= LEAST_WIDTH && box.width <= scale * GREATEST_WIDTH && box.height >= 3 &&
           4 * box.height <= 3 * box.width + 3 &&
           book.mark(ink.labels(box) == blot + 1, IconCategory::V_DOWNWARD) >= LIKENESS;
}

// The last word in front of an arrow, on its row.
const Finding* word_before(const cv::Rect& arrow, const std::vector<Finding>& words)
{
    // On the row means that the centres are no further apart than the arrow is high. Stays null if
    // no word ends before the arrow.
    const Finding* last = nullptr;
    for (const Finding& word : words)
        if (right(word.box) <= arrow.x && std::abs(centre(word.box).y - centre(arrow).y) <= arrow.height &&
            (!last || right(last->box) < right(word.box)))
            last = &word;
    return last;
}

// The whole of a line of one colour through this point; empty where there is none.
cv::Rect line_at(const cv::Mat& picture, cv::Point point)
{
    const cv::Vec3b colour = picture.at<cv::Vec3b>(point);
    // Only the upper edge of a line counts, where the colour changes clearly from the pixel above.
    // That pixel is read, so the point must not be in the first row.
    if (apart(colour, picture.at<cv::Vec3b>(point.y - 1, point.x)) < CLEAR)
        return {};
    int begin = point.x, end = point.x;
    // Compares with the starting pixel, not with the neighbour, so that a slow change of colour
    // cannot carry the line on.
    auto goes_on = [&](int x) {
        return x >= 0 && x < picture.cols && apart(picture.at<cv::Vec3b>(point.y, x), colour) < CLEAR / 2;
    };
    while (goes_on(begin - 1))
        --begin;
    while (goes_on(end + 1))
        ++end;
    return {begin, point.y, end + 1 - begin, 1};
}

}

std::vector<Finding> find_underlined_lists(const cv::Mat& picture, const Ink& ink,
                                           const std::vector<Finding>& words, const GlyphBook& book,
                                           double scale)
{
    constexpr int LEAST_GAP = 3, GREATEST_GAP = 12; // unlike the line below a link
    constexpr int PADDING = 16, GREATEST_WIDTH = 640;
    std::vector<Finding> lists;
    for (std::size_t i = 0; i < ink.blots.size(); ++i) {
        const cv::Rect& arrow = ink.blots[i].box;
        if (!is_arrow(ink, static_cast<int>(i), book, scale))
            continue;
        const Finding* word = word_before(arrow, words);
        if (!word || arrow.x - right(word->box) > scale * GREATEST_WIDTH)
            continue;
        // Near the lower edge of the picture the first row may be past the last one, and then
        // nothing is searched.
        const int first = bottom(word->box) + LEAST_GAP,
                  last = std::min<int>(bottom(word->box) + scale * GREATEST_GAP, picture.rows - 1);
        for (int y = first; y <= last; ++y) {
            const cv::Rect line = line_at(picture, {centre(arrow).x, y});
            if (line.empty())
                continue;
            // As much room above the word as below it: for a word from 100 to 116 and a line at
            // 124 the box begins at 92 and is 33 high.
            const int top = word->box.y - (y - bottom(word->box));
            const bool is_below_both = line.x <= word->box.x && word->box.x - line.x <= scale * PADDING &&
                                       right(line) >= right(arrow) &&
                                       right(line) - right(arrow) <= scale * PADDING;
            if (is_below_both && top >= 0)
                lists.push_back({.label = TarvikCoreElementLabels::INPUT_ELEMENT,
                                 .box = {line.x, top, line.width, y + 1 - top}});
            // The first line found decides, even if it does not fit; lines further down belong to
            // something else.
            break;
        }
    }
    return lists;
}

}
