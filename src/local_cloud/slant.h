#pragma once

#include "tarvik/geometry/bound_box.h"

#include <vector>

namespace tarvik::local_cloud {

// How far the lines of a scan that lay askew go down, in pixels for each pixel to the right, and the way
// back.
struct Slant
{
    double down = 0;

    Area undone(const Area& area) const { return moved(area, -down * area.center_point().x); }
    Area done(const Area& area) const { return moved(area, down * area.center_point().x); }

    static Area moved(const Area& area, double distance);
};

// Makes the lines level in which the words stand.
Slant make_level(std::vector<BoundBox>& words);

}
