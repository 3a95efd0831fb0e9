/*
 * Tells how a border is lit from four of its pixels, one in the middle of each side, comparing top
 * with bottom and left with right.
 */
#include "local_cloud/controls/relief.h"

#include "local_cloud/pixels/boxes.h"

#include <opencv2/core.hpp>

namespace tarvik::local_cloud {

Relief relief(const cv::Mat& picture, const cv::Rect& box)
{
    constexpr int CLEAR_STEP = 60; // over three channels
    const cv::Point middle = centre(box);
    auto brightness = [&](int x, int y) { return static_cast<int>(cv::sum(picture.at<cv::Vec3b>(y, x))[0]); };
    const int down = brightness(middle.x, box.y) - brightness(middle.x, bottom(box) - 1),
              across = brightness(box.x, middle.y) - brightness(right(box) - 1, middle.y);
    // Both differences must be clear: with 80 downwards but 50 across, the border counts as flat.
    if (std::min(down, across) >= CLEAR_STEP)
        return Relief::RAISED;
    return std::max(down, across) <= -CLEAR_STEP ? Relief::SUNKEN : Relief::FLAT;
}

}
