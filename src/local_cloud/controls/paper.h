#pragma once

#include "local_cloud/pixels/frames.h"

namespace tarvik::local_cloud {

// Programs show where users can write like paper: of one colour, white in a window that is not, or darker
// than a dark one. Their buttons have the colour of the window, or become darker from top to bottom.
bool is_paper(const Frame& frame, const cv::Mat& picture);

}
