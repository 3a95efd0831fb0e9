#pragma once

#include "tarvik/geometry/bound_box.h"

#include <opencv2/core/mat.hpp>
#include <vector>

namespace tarvik {

#define TARVIK_IMAGE_LINE_TYPES(X)                                                                           \
    X(HORIZONTAL, "horizontal") X(VERTICAL, "vertical") X(UPWARD, "upward") X(DOWNWARD, "downward")
TARVIK_TEXT_ENUMERATION(ImageLineType, TARVIK_IMAGE_LINE_TYPES)

// A straight line found in a picture.
struct ImageLine
{
    int x1 = 0, y1 = 0, x2 = 0, y2 = 0;

    ImageLineType l_type() const;
    double angle() const;     // in degrees, -90 to 90
    BoundBox to_bbox() const; // notes the line's type under "page_line"
};

std::vector<ImageLine> detect_lines(const cv::Mat& image, int threshold = 200, double min_line_length = 100,
                                    double max_line_gap = 10);

}
