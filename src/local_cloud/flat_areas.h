#pragma once

#include <opencv2/core/mat.hpp>
#include <vector>

namespace tarvik::local_cloud {

// A connected piece of the picture whose colour changes nowhere abruptly: a page, a panel, the inside of
// a button or a field, a border line, the stroke of a letter.
struct FlatArea
{
    cv::Rect box;
    int size = 0;      // in pixels
    int thickness = 0; // side of the largest square that fits in, counted up to 255
    int corners = 0;   // of its box that it fills
    cv::Vec3b colour;  // of its first pixel
};

struct FlatAreas
{
    std::vector<FlatArea> areas;
    cv::Mat labels; // CV_32S: the index in `areas` of each pixel

    int at(int x, int y) const { return labels.at<int>(y, x); }
};

FlatAreas find_flat_areas(const cv::Mat& picture);

}
