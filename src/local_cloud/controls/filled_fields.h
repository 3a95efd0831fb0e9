#pragma once

#include "local_cloud/pixels/frames.h"
#include "local_cloud/texts/finding.h"

namespace tarvik::local_cloud {

// Fields whose value stands in the middle or takes their whole width look like buttons, and those for two
// digits are smaller than any button. What is around them tells them apart: the colour of the window and of
// its buttons, other fields, and their names.
void name_filled_fields(std::vector<Finding>& controls, const std::vector<Frame>& frames,
                        const std::vector<Finding>& words, const std::vector<Finding>& small,
                        const cv::Mat& picture, double scale);

}
