#pragma once

#include "tarvik/geometry/bound_box.h"
#include "tarvik/image/screen.h"

#include <string>
#include <vector>

namespace tarvik {

struct BoxValidation
{
    bool is_valid = true;
    std::string reason; // why not
};

// Whether a box that was found on one screen looks the same on another one. In boxes that take text a
// blinking cursor does not count, nor does a difference that nobody sees.
BoxValidation validate_box(const Screen& reference, const Screen& verification, const BoundBox& box);

bool validate_boxes(const Screen& reference, const Screen& verification, const std::vector<BoundBox>& boxes);

}
