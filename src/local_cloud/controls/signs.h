#pragma once

#include "local_cloud/controls/glyph_book.h"
#include "local_cloud/pixels/shapes.h"
#include "local_cloud/texts/finding.h"

namespace tarvik::local_cloud {

// The signs that stand alone on buttons, such as those of a calculator. They are too small to be read as a
// line of text. `taken` marks ink that is known to be something else.
std::vector<Finding> find_signs(const cv::Mat& picture, const Ink& ink, const std::vector<bool>& taken,
                                const std::vector<Shape>& shapes, const GlyphBook& book, double scale);

}
