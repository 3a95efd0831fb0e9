#pragma once

#include "tarvik/geometry/area.h"

#include <opencv2/core/mat.hpp>

namespace tarvik::local_cloud {

// How the page lay on the scanner: turned by so much around its middle.
struct Tilt
{
    double angle = 0; // radians; its lines go down to the right where it is positive
    cv::Point2d middle;

    Area done(const Area& level) const; // where it stands on the page as it was scanned
};

// The page of a scan as a program would show it.
struct CleanScan
{
    cv::Mat picture; // one channel: level, dark on white, without noise, shadows and the rules of tables
    Tilt tilt;
};

CleanScan clean_scan(const cv::Mat& page, int dpi);

}
