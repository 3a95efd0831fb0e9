#pragma once

#include "local_cloud/pixels/ink.h"

#include <vector>

namespace tarvik::local_cloud {

// A rectangle, with or without round corners, up to the full circle: what controls are made of.
struct Shape
{
    cv::Rect box;    // with its border
    cv::Rect inside; // without
    int radius = 0;  // of the corners
    int ground = -1; // the flat area that fills it; none for small shapes that are drawn all over

    bool is_circle() const { return 10 * radius >= 3 * box.width && 10 * radius >= 3 * box.height; }
};

std::vector<Shape> find_shapes(const FlatAreas& flat, const Ink& ink);

}
