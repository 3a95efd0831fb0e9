#pragma once

#include "local_cloud/controls/glyph_book.h"
#include "local_cloud/pixels/frames.h"
#include "local_cloud/pixels/shapes.h"
#include "local_cloud/texts/finding.h"

namespace tarvik::local_cloud {

// The ink of round and square outlines that are too thin for an "O" and stand apart from the words beside
// them, as radio buttons do between two texts.
std::vector<int> ink_of_outlines(const cv::Mat& picture, const Ink& ink, const std::vector<Shape>& shapes);

// Check boxes, radio buttons and toggles. Letters that look like them are left out.
std::vector<Finding> find_small_controls(const cv::Mat& picture, const Ink& ink,
                                         const std::vector<Shape>& shapes, const std::vector<Frame>& frames,
                                         const GlyphBook& book, double scale);

}
