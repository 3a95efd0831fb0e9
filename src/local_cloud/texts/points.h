#pragma once

#include "local_cloud/texts/line_reader.h"

namespace tarvik::local_cloud {

// A number without its point is a wrong number: adds the points and commas between two digits that are drawn
// but were not read.
std::vector<Letter> with_points(std::vector<Letter> letters, const cv::Mat& drawn);

}
