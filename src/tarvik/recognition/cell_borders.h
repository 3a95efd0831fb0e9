#pragma once

#include "tarvik/geometry/area.h"

#include <opencv2/core/mat.hpp>

namespace tarvik {

// Whether a line parts two words that stand side by side, as the side of a table's cell does, which goes on
// beside the row above or below. A text cursor, or the side of a single field, doesn't.
bool is_border_between(const Area& word, const Area& next, const cv::Mat& picture);

}
