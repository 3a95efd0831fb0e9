#pragma once

#include "local_cloud/pixels/frames.h"
#include "local_cloud/texts/finding.h"

namespace tarvik::local_cloud {

// Fields that have no frame, only a line below them. `lists` are those that look like that, and `small` the
// check boxes and the like.
std::vector<Finding> find_underlined_fields(const cv::Mat& picture, const FlatAreas& flat,
                                            const std::vector<Frame>& frames,
                                            const std::vector<Finding>& words,
                                            const std::vector<Finding>& lists,
                                            const std::vector<Finding>& small, double scale);

}
