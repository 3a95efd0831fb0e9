#pragma once

#include <opencv2/core/mat.hpp>
#include <vector>

namespace tarvik {

struct PalettedImage
{
    std::vector<cv::Vec3b> palette; // blue, green, red; at most 256
    cv::Mat indexes;                // CV_8UC1
};

// Exact when the picture has no more than 256 colours, else with the colours that serve it best.
PalettedImage reduce_colors(const cv::Mat& image);

}
