#pragma once

#include "local_cloud/pixels/frames.h"
#include "local_cloud/texts/finding.h"

namespace tarvik::local_cloud {

// Dashed lines around a text seem to be an icon.
std::vector<Frame> take_dashed_frames(std::vector<Finding>& icons, const std::vector<Finding>& words,
                                      const cv::Mat& picture);

// Buttons, input fields and text areas: frames told apart by where their texts and icons stand. `small` are
// the controls that were found before.
std::vector<Finding> find_controls(const cv::Mat& picture, const std::vector<Frame>& frames,
                                   const std::vector<Finding>& words, const std::vector<Finding>& icons,
                                   const std::vector<Finding>& small, double scale);

}
