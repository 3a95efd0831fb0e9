#pragma once

#include "tarvik/image/tilt.h"

#include <optional>

namespace tarvik::local_cloud {

// The page of a scan as a program would show it.
struct CleanScan
{
    cv::Mat picture; // one channel: level, dark on white, without noise, shadows and the rules of tables
    Tilt tilt;
};

CleanScan clean_scan(const cv::Mat& page, int dpi);

// A picture of a page that was scanned or photographed, with all that is on it, but white between its letters
// and level. Nothing for other pictures.
std::optional<CleanScan> scan_as_screen(const cv::Mat& picture);

}
