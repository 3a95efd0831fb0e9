#include "tarvik/recognition/cell_borders.h"

#include <algorithm>
#include <opencv2/core.hpp>

namespace tarvik {

namespace {

int apart(const cv::Vec3b& a, const cv::Vec3b& b)
{
    return std::max({std::abs(a[0] - b[0]), std::abs(a[1] - b[1]), std::abs(a[2] - b[2])});
}

// The rows around the middle in which the column keeps its colour.
cv::Range even_rows(const cv::Mat& picture, int x, int middle, int top, int bottom)
{
    constexpr int ALIKE = 8; // levels of a colour
    const auto colour = picture.at<cv::Vec3b>(middle, x);
    cv::Range rows(middle, middle + 1);
    while (rows.start > top && apart(picture.at<cv::Vec3b>(rows.start - 1, x), colour) <= ALIKE)
        --rows.start;
    while (rows.end < bottom && apart(picture.at<cv::Vec3b>(rows.end, x), colour) <= ALIKE)
        ++rows.end;
    return rows;
}

// Whether another colour stands beside most of these rows.
bool stands_out(const cv::Mat& picture, int x, const cv::Range& rows, int direction)
{
    constexpr int GREATEST_WIDTH = 3, CLEAR = 12;
    for (int beside = x + direction; std::abs(beside - x) <= GREATEST_WIDTH; beside += direction) {
        if (beside < 0 || beside >= picture.cols)
            return false;
        int count = 0;
        for (int y = rows.start; y < rows.end; ++y)
            count += apart(picture.at<cv::Vec3b>(y, beside), picture.at<cv::Vec3b>(y, x)) >= CLEAR;
        if (5 * count >= 4 * rows.size())
            return true;
    }
    return false;
}

}

bool is_border_between(const Area& word, const Area& next, const cv::Mat& picture)
{
    if (picture.type() != CV_8UC3)
        return false;
    const int top = std::min(word.y_min, next.y_min), bottom = std::max(word.y_max, next.y_max),
              height = bottom - top, middle = (top + bottom) / 2, above = std::max(0, top - height),
              below = std::min(picture.rows, bottom + height);
    if (middle < 0 || middle >= picture.rows)
        return false;
    // Boxes of words may reach into the room around them.
    const int begin = std::max(0, std::min(word.x_max, next.x_min) - 1),
              end = std::min(picture.cols, std::max(word.x_max, next.x_min) + 1);
    for (int x = begin; x < end; ++x) {
        const cv::Range rows = even_rows(picture, x, middle, above, below);
        const bool goes_on = rows.start <= top - height || rows.end >= bottom + height;
        if (goes_on && rows.start <= top && rows.end >= bottom && stands_out(picture, x, rows, -1) &&
            stands_out(picture, x, rows, 1))
            return true;
    }
    return false;
}

}
