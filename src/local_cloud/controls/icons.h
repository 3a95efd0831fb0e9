#pragma once

#include "local_cloud/controls/glyph_book.h"
#include "local_cloud/pixels/ink.h"
#include "local_cloud/texts/finding.h"

namespace tarvik::local_cloud {

// The icon that a box holds, whatever its margins.
Finding name_icon(const cv::Mat& picture, const FlatAreas& flat, const cv::Rect& box, const GlyphBook& book);

// Icons among what is neither text nor control. `taken` marks the ink that is known to be something,
// `known` what was found so far.
std::vector<Finding> find_icons(const cv::Mat& picture, const FlatAreas& flat, const Ink& ink,
                                const std::vector<bool>& taken, const std::vector<Finding>& known,
                                const GlyphBook& book, double scale);

}
