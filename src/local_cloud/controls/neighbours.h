#pragma once

#include "local_cloud/pixels/frames.h"
#include "local_cloud/texts/finding.h"

namespace tarvik::local_cloud {

// Corrects buttons and fields by what stands beside them, which tells more of some than they do themselves.
void correct_by_neighbours(std::vector<Finding>& controls, const std::vector<Frame>& frames,
                           const std::vector<Finding>& words, const std::vector<Finding>& small,
                           const cv::Mat& picture, double scale);

}
