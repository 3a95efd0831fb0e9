#pragma once

#include <opencv2/core/mat.hpp>
#include <vector>

namespace tarvik::local_cloud {

// A rectangle with four straight sides, whatever is drawn inside it and however little it differs from what
// is around it. Corners may be round.
struct Frame
{
    cv::Rect box;          // with its border
    int corner = 0;        // how much of each side is missing beside a round corner
    bool bordered = false; // by lines, not only by its colour
    bool goes_on = false; // its upright sides do, above or below, as those of cells, rows and heads of panels
    bool even = false;    // has one colour along all sides, inside of the border
    cv::Vec3b colour;     // there
    int contrast = 0;     // of this colour to what is around the frame
};

std::vector<Frame> find_frames(const cv::Mat& picture);

}
