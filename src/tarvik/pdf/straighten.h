#pragma once

#include "tarvik/image/color.h"
#include "tarvik/image/lines.h"
#include "tarvik/image/screen.h"

#include <utility>
#include <vector>

// Scans that lie a little askew. Pages that stand upside down or on their side stay so.
namespace tarvik {

// How many degrees the lines of a page descend to the right, and which lines tell it.
std::pair<double, std::vector<ImageLine>> calculate_rotation_angle(const cv::Mat& page);

// Turns a picture about its centre, against the clock for positive degrees. It keeps its size.
cv::Mat rotate_image(const cv::Mat& image, double rotation_angle, const Color& fill_color = {255, 255, 255});

// The page, turned when its tilt is clear enough, else itself.
Screen straightened(const Screen& page);

}
