#pragma once

#include "tarvik/geometry/bound_box.h"

#include <opencv2/core/mat.hpp>
#include <vector>

namespace tarvik {

// How a page lay on the scanner: turned by so much around its middle.
struct Tilt
{
    double angle = 0; // radians; its lines go down to the right where it is positive
    cv::Point2d middle;
    double clarity = 1; // how many times better its lines fit than level ones

    // Whether what stands in one row on paper does so in the picture, as on every display.
    bool is_level() const;

    Area done(const Area& level) const; // where it stands on the page as it was scanned
    Area undone(const Area& scanned) const;

    // Texts are as long as their words reach.
    BoundBox done(const BoundBox& level) const;
    BoundBox undone(const BoundBox& scanned) const;
    std::vector<BoundBox> done(std::vector<BoundBox> level) const;
    std::vector<BoundBox> undone(std::vector<BoundBox> scanned) const;
};

// Of pages that are turned by a few degrees.
Tilt tilt_of(const cv::Mat& page);

}
