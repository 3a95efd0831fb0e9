#pragma once

#include "local_cloud/texts/line_picture.h"

namespace tarvik::local_cloud {

// The texts that are selected. Their first and last letters touch the edge of the selection, beyond which the
// ground often has their colour, so that they are no ink of their own.
std::vector<DrawnLine> find_selections(const cv::Mat& picture, const FlatAreas& flat, const Ink& ink);

}
