#pragma once

#include "tarvik/geometry/bound_box.h"

#include <array>
#include <opencv2/core/mat.hpp>
#include <vector>

namespace tarvik {

// The colour of a label on every log image, as the values of a picture's first, second and third channel.
std::array<int, 3> get_label_color(TarvikCoreElementLabels label);

struct BoxCaptions
{
    bool draw_text = true; // what was recognised, where there is text; else the kind of the element
    bool no_text = false;  // outlines only
    bool normalized_text = true;
};

// A copy with the boxes outlined and captioned; the picture itself when there are no boxes.
cv::Mat draw_boxes(const cv::Mat& image, const std::vector<BoundBox>& boxes,
                   const BoxCaptions& captions = {});

}
