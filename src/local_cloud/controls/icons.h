#pragma once

#include "local_cloud/controls/glyph_book.h"
#include "local_cloud/pixels/ink.h"
#include "local_cloud/texts/finding.h"

namespace tarvik::local_cloud {

// The icon that a box holds, whatever its margins.
Finding name_icon(const cv::Mat& picture, const FlatAreas& flat, const cv::Rect& box, const GlyphBook& book);

// The ink of small buttons with an icon, of which each would be read as a letter.
std::vector<int> ink_of_icon_buttons(const cv::Mat& picture, const Ink& ink, const std::vector<bool>& taken,
                                     const GlyphBook& book);

// The small buttons around icons that were found.
std::vector<Finding> find_icon_buttons(const cv::Mat& picture, const Ink& ink,
                                       const std::vector<Finding>& icons);

// Takes away the words that are icons, such as the "II" of a recycle bin, so that their ink is no longer
// `taken`.
void take_away_read_icons(std::vector<Finding>& words, const cv::Mat& picture, const Ink& ink,
                          std::vector<bool>& taken, const GlyphBook& book);

// Icons among what is neither text nor control. `taken` marks the ink that is known to be something,
// `known` what was found so far.
std::vector<Finding> find_icons(const cv::Mat& picture, const FlatAreas& flat, const Ink& ink,
                                const std::vector<bool>& taken, const std::vector<Finding>& known,
                                const GlyphBook& book, double scale);

}
