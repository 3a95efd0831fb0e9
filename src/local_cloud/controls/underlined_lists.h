#pragma once

#include "local_cloud/controls/glyph_book.h"
#include "local_cloud/pixels/ink.h"
#include "local_cloud/texts/finding.h"

namespace tarvik::local_cloud {

// Lists that drop down and have no frame, only a line below their text and their arrow.
std::vector<Finding> find_underlined_lists(const cv::Mat& picture, const Ink& ink,
                                           const std::vector<Finding>& words, const GlyphBook& book,
                                           double scale);

}
