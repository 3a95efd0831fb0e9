#include "local_cloud/texts/badges.h"

#include "local_cloud/pixels/boxes.h"
#include "local_cloud/pixels/colours.h"

#include <map>
#include <opencv2/imgproc.hpp>

namespace tarvik::local_cloud {
namespace {

constexpr int LEAST_HEIGHT = 9, GREATEST_HEIGHT = 48, GREATEST_WIDTH = 300;

// The soft tops of round digits may reach into the edge.
bool runs_around(const FlatAreas& flat, int area, const cv::Rect& edge)
{
    constexpr int FAINT = 48;
    int around = 0, all = 0;
    auto ask = [&](int x, int y) {
        around += apart(flat.areas[flat.at(x, y)].colour, flat.areas[area].colour) <= FAINT;
        ++all;
    };
    for (int x = edge.x + edge.height / 4; x < right(edge) - edge.height / 4; ++x) {
        ask(x, edge.y);
        ask(x, bottom(edge) - 1);
    }
    for (int y = edge.y + edge.height / 4; y < bottom(edge) - edge.height / 4; ++y) {
        ask(edge.x, y);
        ask(right(edge) - 1, y);
    }
    const bool is_long = edge.width > 2 * edge.height; // as no letter is
    return 10 * around >= (is_long ? 7 : 9) * all;
}

// The area that fills most of the blot and runs around the rest; none when there is no such area.
int colour_of(const FlatAreas& flat, const Ink& ink, int blot)
{
    const cv::Rect& box = ink.blots[blot].box;
    std::map<int, int> sizes;
    for (int y = box.y; y < bottom(box); ++y)
        for (int x = box.x; x < right(box); ++x)
            if (ink.labels.at<int>(y, x) == blot + 1)
                ++sizes[flat.at(x, y)];
    auto [area, size] = *std::ranges::max_element(sizes, {}, [](auto& entry) { return entry.second; });
    if (3 * size < box.area())
        return -1;
    const int thickest = 2 * box.width > 3 * box.height ? 2 : 0; // frame; icons may have one, too
    for (int frame = 0; frame <= thickest; ++frame)
        if (runs_around(flat, area, grown(box, -1 - frame)))
            return area;
    return -1;
}

// Whether it stands in one row with letters of its colour that are exactly as high: a thick B in a code.
bool is_like_letters(const FlatAreas& flat, const Ink& ink, int blot, int colour)
{
    constexpr int ALIKE = 16;
    const cv::Rect& box = ink.blots[blot].box;
    return std::ranges::any_of(ink.blots, [&](const Blot& other) {
        const cv::Rect& letter = other.box;
        if (letter.y != box.y || letter.height != box.height || -common_width(letter, box) > 2 * box.height ||
            letter == box)
            return false;
        const int number = static_cast<int>(&other - ink.blots.data());
        int same = 0;
        for (int y = letter.y; y < bottom(letter); ++y)
            for (int x = letter.x; x < right(letter); ++x)
                same += ink.labels.at<int>(y, x) == number + 1 &&
                        apart(flat.areas[flat.at(x, y)].colour, flat.areas[colour].colour) <= ALIKE;
        return 5 * same >= letter.area() && colour_of(flat, ink, number) < 0;
    });
}

// Without what is outside of the round corners. Letters that touch the edge divide the colour.
cv::Mat drawing_inside(const cv::Mat& picture, const FlatAreas& flat, const cv::Rect& box, int colour)
{
    constexpr int ALIKE = 2, FAINT = 24, LETTER = 72;
    const cv::Vec3b own = flat.areas[colour].colour;
    const int last_x = right(box) - 1, last_y = bottom(box) - 1;
    cv::Vec3b ground = own;
    for (const cv::Point& corner :
         {box.tl(), cv::Point(last_x, box.y), cv::Point(box.x, last_y), cv::Point(last_x, last_y)})
        if (const cv::Vec3b there = flat.areas[flat.at(corner.x, corner.y)].colour;
            apart(there, own) > apart(ground, own))
            ground = there;
    cv::Mat drawn = drawing(picture, flat, box, colour);
    if (apart(ground, own) <= ALIKE)
        return drawn;
    // The other tones of a gradient are faint, and more like its colour.
    auto is_outside = [&](int x, int y) {
        const cv::Vec3b there = flat.areas[flat.at(x, y)].colour;
        const int difference = apart(there, own);
        if (difference > FAINT) // a border, or a letter where all that is outside is faint
            return difference <= LETTER || apart(ground, own) > FAINT;
        return difference > ALIKE && apart(there, ground) <= difference;
    };
    for (int y = 0; y < drawn.rows; ++y) {
        int begin = 0, end = drawn.cols;
        while (begin < end && is_outside(box.x + begin, box.y + y))
            ++begin;
        while (end > begin && is_outside(box.x + end - 1, box.y + y))
            --end;
        drawn.row(y).colRange(0, begin).setTo(0);
        drawn.row(y).colRange(end, drawn.cols).setTo(0);
    }
    return drawn;
}

// The hole of a thick O is solid, a letter on a sign is not, or it is narrow.
bool is_hole(const cv::Mat& drawn)
{
    return 10 * cv::countNonZero(drawn > 128) >= 7 * drawn.cols * drawn.rows &&
           5 * drawn.cols >= 2 * drawn.rows;
}

}

std::vector<DrawnLine> find_badges(const cv::Mat& picture, const FlatAreas& flat, const Ink& ink,
                                   const std::vector<bool>& taken)
{
    constexpr int FAINT = 24, LEAST_TEXT = 5;
    std::vector<DrawnLine> badges;
    for (int i = 0; i < static_cast<int>(ink.blots.size()); ++i) {
        const cv::Rect& box = ink.blots[i].box;
        if (taken[i] || box.height < LEAST_HEIGHT || box.height > GREATEST_HEIGHT ||
            box.width > GREATEST_WIDTH || box.width + 2 < box.height)
            continue;
        int colour = colour_of(flat, ink, i);
        if (colour < 0 || is_within_word(box, ink) || is_like_letters(flat, ink, i, colour))
            continue;
        cv::Mat drawn = drawing_inside(picture, flat, box, colour);
        cv::Rect text = cv::boundingRect(drawn > FAINT);
        if (text.height >= LEAST_TEXT && !is_hole(drawn(text)))
            badges.push_back(
                {.line = {.box = text + box.tl(), .blots = {i}, .ground = colour}, .drawn = drawn(text)});
    }
    return badges;
}

}
