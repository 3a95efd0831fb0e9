#include "tarvik/lookup/framed_places.h"

#include <algorithm>
#include <cstdlib>
#include <opencv2/core.hpp>
#include <opencv2/imgproc.hpp>

namespace tarvik {

namespace {

constexpr int CLEAR = 6; // levels of a colour between a frame and what is beside it
constexpr int REACH = 32, NARROWEST = 14, LOWEST = 14, HIGHEST = 46; // pixels
constexpr int CORNER = 5;                                            // a round one
constexpr double MOST_OF_SIDE = 0.6;

// 255 where a pixel clearly differs from the one before it, `dx` and `dy` away.
cv::Mat edges(const cv::Mat& picture, int dx, int dy)
{
    const cv::Rect all({}, picture.size()), rest(dx, dy, all.width - dx, all.height - dy);
    cv::Mat change, any, marked(picture.size(), CV_8U, cv::Scalar(0));
    cv::absdiff(picture(rest), picture(rest - cv::Point(dx, dy)), change);
    cv::transform(change >= CLEAR, any, cv::Matx13f(1, 1, 1));
    any.copyTo(marked(rest));
    return marked;
}

struct Line
{
    int y, begin, end;
};

std::vector<Line> lines_of(const cv::Mat& marked, int first, int last)
{
    std::vector<Line> lines;
    for (int y = std::max(first, 0); y < std::min(last, marked.rows); ++y) {
        const auto* row = marked.ptr<uchar>(y);
        for (int x = 0; x < marked.cols;) {
            const int begin = x;
            while (x < marked.cols && row[x])
                ++x;
            if (x - begin >= NARROWEST)
                lines.push_back({y, begin, x});
            x += x == begin;
        }
    }
    return lines;
}

// Nothing goes on beyond its ends.
bool stands_alone(const cv::Mat& marked, int y, int begin, int end)
{
    const cv::Rect row(0, y, marked.cols, 1), before(begin - CORNER, y, CORNER - 2, 1),
        behind(end + 2, y, CORNER - 2, 1);
    return cv::countNonZero(marked(before & row)) + cv::countNonZero(marked(behind & row)) == 0;
}

bool has_side(const cv::Mat& marked, int x, int top, int bottom)
{
    const cv::Rect side = cv::Rect(x - 3, top + 2, 7, bottom - top - 4) & cv::Rect({}, marked.size());
    if (side.empty())
        return false;
    cv::Mat any;
    cv::reduce(marked(side), any, 1, cv::REDUCE_MAX);
    return cv::countNonZero(any) >= MOST_OF_SIDE * side.height;
}

}

std::vector<BoundBox> framed_places_beside(const Area& text, const Area& where, const Screen& screen)
{
    const int middle = text.center_point().y;
    const cv::Rect place =
        cv::Rect(where.x_min, middle - REACH, where.width(), 2 * REACH) & cv::Rect({}, screen.image().size());
    if (place.width < NARROWEST || place.height < LOWEST)
        return {};
    const cv::Mat picture = screen.image()(place), upright = edges(picture, 1, 0);
    cv::Mat level = edges(picture, 0, 1);
    cv::dilate(level, level, cv::Mat::ones(2, 1, CV_8U)); // a line may be blurred
    const int row = middle - place.y;

    std::vector<BoundBox> found;
    for (const Line& top : lines_of(level, 0, row - LOWEST / 3))
        for (const Line& bottom : lines_of(level, row + LOWEST / 3, level.rows)) {
            const int begin = std::min(top.begin, bottom.begin), end = std::max(top.end, bottom.end),
                      height = bottom.y - top.y;
            if (begin == 0 || end == level.cols || height < LOWEST || height > HIGHEST ||
                std::abs(top.begin - bottom.begin) > CORNER || std::abs(top.end - bottom.end) > CORNER)
                continue;
            if (stands_alone(level, top.y, begin, end) && stands_alone(level, bottom.y, begin, end) &&
                has_side(upright, begin - 1, top.y, bottom.y) && has_side(upright, end, top.y, bottom.y))
                found.emplace_back(place.x + begin, place.y + top.y, place.x + end, place.y + bottom.y,
                                   TarvikCoreElementLabels::INPUT_ELEMENT);
        }
    std::ranges::stable_sort(found, {}, [](const Area& box) { return std::pair(box.x_min, -box.area()); });
    std::vector<BoundBox> frames; // without their inner edges
    for (BoundBox& box : found)
        if (frames.empty() || !box.overlap(frames.back()))
            frames.push_back(std::move(box));
    return frames;
}

}
