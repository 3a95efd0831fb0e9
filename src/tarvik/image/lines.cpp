/*
 * Finds straight lines in a blue-green-red picture by Canny edges and a probabilistic Hough
 * transform, and derives type, angle and box from their two ends.
 */
#include "tarvik/image/lines.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <opencv2/imgproc.hpp>

namespace tarvik {

namespace {

constexpr double DEGREE = std::numbers::pi / 180;

}

ImageLineType ImageLine::l_type() const
{
    if (x1 == x2)
        return ImageLineType::VERTICAL;
    if (y1 == y2)
        return ImageLineType::HORIZONTAL;
    // Rows count downwards, so a line from (0, 10) to (10, 0) is upward.
    return y1 > y2 ? ImageLineType::UPWARD : ImageLineType::DOWNWARD;
}

double ImageLine::angle() const
{
    // The tiny divisor keeps a vertical line from dividing by zero, and being a double it makes
    // the whole division one of doubles.
    return std::atan((y2 - y1) / (x1 == x2 ? 0.000001 : x2 - x1)) / DEGREE;
}

BoundBox ImageLine::to_bbox() const
{
    constexpr int THICKNESS = 2; // a box is never empty
    auto [left, right] = std::minmax(x1, x2);
    auto [top, bottom] = std::minmax(y1, y2);
    ImageLineType type = l_type();
    // A vertical line from (5, 0) to (5, 10) gets the box from 5 to 7 across.
    BoundBox box(left, top, right + (type == ImageLineType::VERTICAL ? THICKNESS : 0),
                 bottom + (type == ImageLineType::HORIZONTAL ? THICKNESS : 0), TarvikCoreElementLabels::LINE);
    box.extra_data["page_line"] = enum_value(type);
    return box;
}

std::vector<ImageLine> detect_lines(const cv::Mat& image, int threshold, double min_line_length,
                                    double max_line_gap)
{
    cv::Mat gray, edges;
    cv::cvtColor(image, gray, cv::COLOR_BGR2GRAY);
    cv::Canny(gray, edges, 50, 150, 3);
    std::vector<cv::Vec4i> found;
    cv::HoughLinesP(edges, found, 1, DEGREE, threshold, min_line_length, max_line_gap);
    std::vector<ImageLine> lines;
    for (const cv::Vec4i& line : found)
        lines.push_back({line[0], line[1], line[2], line[3]});
    return lines;
}

}
