#pragma once

#include <opencv2/core/mat.hpp>

namespace tarvik::local_cloud {

enum class Relief
{
    FLAT,
    RAISED, // light at the top and left, dark at the bottom and right, as the buttons of many programs
    SUNKEN  // the other way round, as their fields and check boxes
};

// How the border of a control is lit. The box ends where the border does.
Relief relief(const cv::Mat& picture, const cv::Rect& box);

}
