#pragma once

#include "tarvik/geometry/area.h"

#include <cmath>

namespace tarvik {

inline double calculate_distance(const Point& a, const Point& b)
{
    return std::hypot(a.x - b.x, a.y - b.y);
}

// As part of the screen's width and height: 0 for the same point, about 1.414 between opposite corners.
inline double calculate_normalized_distance(const Point& a, const Point& b, const UiSize& screen)
{
    return std::hypot(double(a.x - b.x) / screen.width, double(a.y - b.y) / screen.height);
}

}
