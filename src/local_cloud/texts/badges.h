#pragma once

#include "local_cloud/texts/line_picture.h"

namespace tarvik::local_cloud {

// The texts on small coloured signs, such as the number of new messages. As a whole such a sign is ink
// itself. `taken` marks blots that are known to be something else.
std::vector<DrawnLine> find_badges(const cv::Mat& picture, const FlatAreas& flat, const Ink& ink,
                                   const std::vector<bool>& taken);

}
