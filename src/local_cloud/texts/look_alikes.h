#pragma once

#include "local_cloud/texts/letters.h"

namespace tarvik::local_cloud {

// Many a small letter has the shape of its capital, 0 that of O, and l that of I and 1. Their heights and
// what stands beside them tell which it is.
void tell_look_alikes_apart(std::vector<PlacedLetter>& letters, const cv::Mat& drawn);

}
