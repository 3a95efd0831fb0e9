#include "tarvik/pdf/straighten.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <opencv2/imgproc.hpp>

namespace tarvik {

namespace {

constexpr double ABS_ROTATION_LIMIT = 0.2; // degrees: less is not worth a change
constexpr std::size_t MINIMUM_LINES_LIMIT = 10;
constexpr double MAX_TILT = 3, MAX_LINE_ANGLE = 45;
constexpr int ROW_DISTANCE = 5; // pixels between the beginnings of two pieces of one line

std::vector<std::vector<ImageLine>> rows_of(std::vector<ImageLine> lines)
{
    std::ranges::stable_sort(lines, {}, &ImageLine::y1);
    std::vector<std::vector<ImageLine>> rows;
    for (const ImageLine& line : lines) {
        if (rows.empty() || line.y1 - rows.back().back().y1 > ROW_DISTANCE)
            rows.emplace_back();
        rows.back().push_back(line);
    }
    return rows;
}

// One line from the left end of a row to its right end, as steep as its pieces together.
ImageLine merged(std::vector<ImageLine> row)
{
    std::ranges::stable_sort(row, {}, &ImageLine::x1);
    const ImageLine &first = row.front(), &last = row.back();
    if (last.x1 < (first.x1 + first.x2) / 2) // the two edges of one thick line
        return first;
    if (first.y1 == last.y1)
        return {first.x1, first.y1, last.x2, last.y2};
    auto [highest, lowest] = std::ranges::minmax(row, {}, &ImageLine::y1);
    auto [highest_end, lowest_end] = std::ranges::minmax(row, {}, &ImageLine::y2);
    if (first.y1 < last.y1)
        return {first.x1, highest.y1, last.x2, lowest_end.y2};
    return {first.x1, lowest.y1, last.x2, highest_end.y2};
}

double typical(std::vector<double> angles) // between the median and the mean
{
    std::ranges::sort(angles);
    std::size_t middle = angles.size() / 2;
    double median = angles.size() % 2 ? angles[middle] : (angles[middle - 1] + angles[middle]) / 2;
    double mean = std::accumulate(angles.begin(), angles.end(), 0.0) / static_cast<double>(angles.size());
    return (median + mean) / 2;
}

}

std::pair<double, std::vector<ImageLine>> calculate_rotation_angle(const cv::Mat& page)
{
    auto pieces = detect_lines(page, 200, 50, 10);
    std::erase_if(pieces, [](const ImageLine& line) { return std::abs(line.angle()) >= MAX_LINE_ANGLE; });
    std::vector<ImageLine> upward, downward;
    for (auto& row : rows_of(std::move(pieces))) {
        ImageLine line = merged(std::move(row));
        if (line.l_type() == ImageLineType::UPWARD)
            upward.push_back(line);
        else if (line.l_type() == ImageLineType::DOWNWARD)
            downward.push_back(line);
    }
    auto& majority = upward.size() > downward.size() ? upward : downward;
    std::vector<double> angles;
    for (const ImageLine& line : majority)
        if (std::abs(line.angle()) < MAX_TILT)
            angles.push_back(line.angle());
    return {angles.empty() ? 0 : typical(std::move(angles)), std::move(majority)};
}

cv::Mat rotate_image(const cv::Mat& image, double rotation_angle, const Color& fill_color)
{
    cv::Point2f centre(static_cast<float>(image.cols - 1) / 2, static_cast<float>(image.rows - 1) / 2);
    cv::Mat turned;
    cv::warpAffine(image, turned, cv::getRotationMatrix2D(centre, rotation_angle, 1), image.size(),
                   cv::INTER_NEAREST, cv::BORDER_CONSTANT,
                   cv::Scalar(fill_color.b(), fill_color.g(), fill_color.r()));
    return turned;
}

Screen straightened(const Screen& page)
{
    auto [tilt, lines] = calculate_rotation_angle(page.image());
    if (std::abs(tilt) <= ABS_ROTATION_LIMIT || lines.size() < MINIMUM_LINES_LIMIT)
        return page;
    return Screen(rotate_image(page.image(), tilt));
}

}
