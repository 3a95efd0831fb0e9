#pragma once

#include <opencv2/core/mat.hpp>

namespace tarvik::local_cloud {

constexpr int CLEAR = 32; // difference of what is drawn to the colour on which it stands

// Around all that is drawn there, also signs and pictures that are neither read nor known as icons.
cv::Rect drawn_in(const cv::Mat& picture, const cv::Rect& place, const cv::Vec3b& ground);

}
