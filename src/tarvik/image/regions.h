#pragma once

#include "tarvik/geometry/bound_box.h"

#include <opencv2/core/mat.hpp>
#include <vector>

namespace tarvik {

struct Differences
{
    std::vector<BoundBox> by_structure; // where the screens look different
    std::vector<BoundBox> by_pixels;    // where their colours differ
};

// The changed regions of two screens that are larger than the given parts of the screen, found in two ways.
// Throws ImageError for screens of different shapes.
Differences differences_as_bound_box(const cv::Mat& image_1, const cv::Mat& image_2,
                                     double area_threshold = 0.01, double length_threshold = 0.05);

// How similar the surroundings of each pixel are in two grey pictures: 1.0 for equal ones, down to -1.0.
cv::Mat structural_similarity(const cv::Mat& gray_1, const cv::Mat& gray_2);

// The region of even colour around the area's bottom-right point: the cell of a table whose text it is.
// Throws ImageError when the point lies outside the picture.
BoundBox find_by_floodfill(const cv::Mat& image, const Area& area);

}
