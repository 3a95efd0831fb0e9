#include "local_cloud/pixels/sides.h"

#include "local_cloud/pixels/colours.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <opencv2/imgproc.hpp>

namespace tarvik::local_cloud {
namespace {

constexpr int CLEAR_STEP = 4;     // gradients change by less from one pixel to the next, pale borders by more
constexpr int LEAST_LENGTH = 8;   // of a straight side
constexpr int LEAST_STRAIGHT = 4; // between two round corners
constexpr int GREATEST_CORNER = 32;
constexpr int GREATEST_GAP = 1; // in a side, where something touches it

// Where a pixel differs clearly from the one above it, or from the one at its left.
cv::Mat steps(const cv::Mat& picture, cv::Point back)
{
    cv::Mat found(picture.size(), CV_8U, cv::Scalar(0));
    for (int y = -back.y; y < picture.rows; ++y) {
        const auto* colour = picture.ptr<cv::Vec3b>(y);
        const auto* other = picture.ptr<cv::Vec3b>(y + back.y) + back.x;
        std::uint8_t* step = found.ptr(y);
        for (int x = -back.x; x < picture.cols; ++x)
            step[x] = apart(colour[x], other[x]) >= CLEAR_STEP;
    }
    return found;
}

}

Sides::Sides(const cv::Mat& picture) : counts_(picture.rows + 1, picture.cols + 1, CV_16U, cv::Scalar(0))
{
    cv::Mat down = steps(picture, {0, -1}), across = steps(picture, {-1, 0});
    for (int y = 1; y < down.rows; ++y) {
        const std::uint8_t* row = down.ptr(y);
        for (int x = 0; x < down.cols; ++x) {
            if (!row[x])
                continue;
            int begin = x;
            while (x < down.cols && (row[x] || (x + 1 < down.cols && row[x + 1])))
                ++x;
            if (x - begin >= LEAST_LENGTH)
                level_.push_back({y, begin, x});
        }
    }
    for (int y = 0; y < across.rows; ++y) {
        const std::uint16_t* above = counts_.ptr<std::uint16_t>(y);
        std::uint16_t* below = counts_.ptr<std::uint16_t>(y + 1);
        const std::uint8_t* row = across.ptr(y);
        for (int x = 0; x < across.cols; ++x)
            below[x] = above[x] + row[x];
    }
    cv::dilate(down | across, near_, cv::Mat::ones(3, 3, CV_8U));
}

int Sides::count(int x, int top, int bottom) const
{
    return counts_.at<std::uint16_t>(bottom, x) - counts_.at<std::uint16_t>(top, x);
}

bool Sides::stands(int x, int top, int bottom) const
{
    if (top < 0 || bottom >= counts_.rows)
        return false;
    for (int column = std::max(0, x - 1); column <= std::min(x + 1, counts_.cols - 1); ++column)
        if (count(column, top, bottom) == bottom - top)
            return true;
    return false;
}

bool Sides::joins(int x, int top, int bottom) const
{
    return x >= 0 && x < counts_.cols && count(x, top, bottom) >= bottom - top - GREATEST_GAP;
}

bool Sides::has_corner(cv::Point corner, cv::Point inwards, int missing) const
{
    constexpr int CUT_OFF = 2, REACH = 3; // corners so small have no arc to see
    auto steps = [&](int from, int to) {
        int top = corner.y + std::min(from * inwards.y, to * inwards.y),
            bottom = corner.y + std::max(from * inwards.y, to * inwards.y);
        return top >= 0 && bottom < counts_.rows ? count(corner.x, top, bottom) : 0;
    };
    if (missing <= 1)
        return true;
    if (steps(-REACH, 1) > REACH)
        return false; // the side runs on, and what ends here is the cursor in a field
    if (missing <= CUT_OFF)
        return true;
    // A circle leaves its tangent by one pixel after the root of twice its radius.
    double root = (std::sqrt(2.0) + std::sqrt(2.0 + 4 * missing)) / 2, radius = root * root;
    auto is_on_arc = [&](double angle) {
        int x = corner.x + cvRound(inwards.x * radius * (1 - std::cos(angle))),
            y = corner.y + cvRound(inwards.y * radius * (1 - std::sin(angle)));
        return x >= 0 && y >= 0 && x < near_.cols && y < near_.rows && near_.at<std::uint8_t>(y, x);
    };
    return 2 * steps(0, missing) <= missing && is_on_arc(0.5) && is_on_arc(0.785) && is_on_arc(1.07);
}

std::optional<Sides::Upright> Sides::between(cv::Point top, cv::Point bottom, int outwards) const
{
    auto missing = [&](int column, cv::Point end) { return std::max(0, outwards * (column - end.x)); };
    int first = outwards * std::min(outwards * top.x, outwards * bottom.x);
    for (int x = first; outwards * (x - first) <= GREATEST_CORNER; x += outwards) {
        int above = missing(x, top), below = missing(x, bottom);
        if (bottom.y - top.y < above + below + LEAST_STRAIGHT)
            break;
        if (!joins(x, top.y + above, bottom.y - below) || !has_corner({x, top.y}, {-outwards, 1}, above) ||
            !has_corner({x, bottom.y}, {-outwards, -1}, below))
            continue;
        for (int border : {2, 1}) // a top may end with the inner edge of the border
            if (joins(x + outwards * border, top.y + above + border, bottom.y - below - border))
                return Upright{x + outwards * border, std::max(above, below) + border};
        return Upright{x, std::max(above, below)};
    }
    return {};
}

}
