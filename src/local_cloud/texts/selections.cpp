#include "local_cloud/texts/selections.h"

#include "local_cloud/pixels/boxes.h"
#include "local_cloud/pixels/colours.h"

#include <algorithm>
#include <functional>
#include <opencv2/imgproc.hpp>
#include <utility>

namespace tarvik::local_cloud {
namespace {

constexpr int LEAST_HEIGHT = 11, GREATEST_HEIGHT = 64;

// Whether letters touch the left or the right edge, or a few of them come close to both. Buttons and fields
// leave some room there, but a soft shadow may lie on it.
bool is_tight(const cv::Mat& picture, const FlatAreas& flat, int area)
{
    constexpr int TOUCHING = 2, CLEAR = 24;
    const cv::Rect& box = flat.areas[area].box;
    auto room = [&](int edge, int inwards, int part) { // beside the letters, in the rows around the middle
        for (int i = 0; i < box.width; ++i)
            for (int y = box.y + part * box.height / 5; y <= box.y + (5 - part) * box.height / 5; ++y)
                if (const int x = edge + i * inwards;
                    flat.at(x, y) != area &&
                    apart(picture.at<cv::Vec3b>(y, x), flat.areas[area].colour) >= CLEAR)
                    return i;
        return box.width;
    };
    const int last = right(box) - 1;
    return std::min(room(box.x, 1, 2), room(last, -1, 2)) < TOUCHING ||
           (box.width <= 2 * box.height && 6 * std::max(room(box.x, 1, 1), room(last, -1, 1)) <= box.height);
}

// Whether the area seems to end at a text cursor, which is as high, and goes on behind it.
bool ends_at_cursor(const cv::Mat& picture, const FlatAreas& flat, int area)
{
    constexpr int REACH = 4, ALIKE = 2;
    const cv::Rect& box = flat.areas[area].box;
    auto is_ground = [&](int x, int y) {
        return apart(picture.at<cv::Vec3b>(y, x), flat.areas[area].colour) <= ALIKE;
    };
    auto goes_on = [&](int edge, int outwards) {
        if (std::min(edge, edge + REACH * outwards) < 0 ||
            std::max(edge, edge + REACH * outwards) >= picture.cols)
            return false;
        for (int y = box.y; y < bottom(box); ++y)
            if (is_ground(edge + outwards, y))
                return false;
        for (int i = 2; i <= REACH; ++i)
            if (is_ground(edge + i * outwards, box.y + box.height / 2))
                return true;
        return false;
    };
    return goes_on(box.x, -1) || goes_on(right(box) - 1, 1);
}

// Its first and last row are mostly bare and have one colour, unlike those of a title bar with a gradient.
bool is_selection(const cv::Mat& picture, const FlatAreas& flat, int area)
{
    const FlatArea& colour = flat.areas[area];
    const cv::Rect& box = colour.box;
    if (box.height < LEAST_HEIGHT || box.height > GREATEST_HEIGHT || box.width < box.height ||
        colour.corners < 2 || 3 * colour.size < box.area() || colour.size == box.area())
        return false;
    auto is_bare = [&](int y) {
        int count = 0;
        for (int x = box.x; x < right(box); ++x)
            count += flat.at(x, y) == area && apart(picture.at<cv::Vec3b>(y, x), colour.colour) <= 1;
        return 2 * count >= box.width;
    };
    return is_bare(box.y) && is_bare(bottom(box) - 1) && is_tight(picture, flat, area);
}

// The dots around what has the focus are no ink.
void erase_dots(cv::Mat& drawn, const FlatAreas& flat, const Ink& ink, cv::Point corner)
{
    constexpr int GREATEST_DOT = 5; // in pixels
    for (int y = 0; y < drawn.rows; ++y)
        for (int x = 0; x < drawn.cols; ++x)
            if (const cv::Point place = corner + cv::Point(x, y);
                ink.labels.at<int>(place) == 0 && flat.areas[flat.at(place.x, place.y)].size <= GREATEST_DOT)
                drawn.at<std::uint8_t>(y, x) = 0;
}

// By lines from top to bottom, as the buttons of a bar are. The text cursor stands at an end of a selection.
bool is_divided(const cv::Mat& drawn)
{
    constexpr int CLEAR = 128, LEAST_HEIGHT = 20; // in lower ones, brackets are as high
    const int room = drawn.rows / 2;
    if (drawn.rows < LEAST_HEIGHT || drawn.cols <= 2 * room)
        return false;
    cv::Mat faintest;
    cv::reduce(drawn.rowRange(1, drawn.rows - 1), faintest, 0, cv::REDUCE_MIN);
    return cv::countNonZero(faintest.colRange(room, drawn.cols - room) > CLEAR) > 0;
}

// Such as the whole of a short list that has dropped down. The dots above a letter are much lower than it.
bool has_several_lines(const cv::Mat& drawn)
{
    constexpr int LEAST_LETTER_HEIGHT = 5;
    std::vector<int> heights{0, 0};
    for (int y = 0, height = 0; y <= drawn.rows; ++y)
        if (y < drawn.rows && cv::countNonZero(drawn.row(y)) > 0)
            ++height;
        else
            heights.push_back(std::exchange(height, 0));
    std::ranges::sort(heights, std::greater());
    return heights[1] >= LEAST_LETTER_HEIGHT && 3 * heights[1] >= heights[0];
}

// A strip of a window with a button or a field on it, which something in front cuts off in the middle of a
// word.
bool holds_control(const FlatAreas& flat, const cv::Rect& box)
{
    return std::ranges::any_of(flat.areas, [&](const FlatArea& area) {
        return contains(box, area.box) && 2 * area.box.height > box.height && area.box.height < box.height &&
               area.box.width >= 2 * area.box.height && is_ground(area);
    });
}

}

std::vector<DrawnLine> find_selections(const cv::Mat& picture, const FlatAreas& flat, const Ink& ink)
{
    constexpr int FAINT = 24;
    std::vector<DrawnLine> selections;
    for (int i = 0; i < static_cast<int>(flat.areas.size()); ++i) {
        if (!is_selection(picture, flat, i) || ends_at_cursor(picture, flat, i))
            continue;
        const cv::Rect& box = flat.areas[i].box;
        cv::Mat drawn = drawing(picture, flat, box, i);
        erase_dots(drawn, flat, ink, box.tl());
        cv::Rect text = cv::boundingRect(drawn > FAINT);
        if (text.empty() || is_divided(drawn) || has_several_lines(drawn > FAINT) || holds_control(flat, box))
            continue;
        TextLine line{.box = text + box.tl(), .ground = i};
        for (int blot = 0; blot < static_cast<int>(ink.blots.size()); ++blot)
            if (contains(grown(box, 1), ink.blots[blot].box))
                line.blots.push_back(blot);
        selections.push_back({std::move(line), drawn(text)});
    }
    return selections;
}

}
