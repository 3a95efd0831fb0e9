#pragma once

#include "tarvik/geometry/area.h"

namespace tarvik::pdf {

// Page space: points of a page as it is shown, from its lower left corner, y upwards.
struct Rect
{
    double left, bottom, right, top;

    bool overlaps(const Rect& other) const // also where they only touch: a letter may have no width
    {
        return left <= other.right && right >= other.left && bottom <= other.top && top >= other.bottom;
    }
};

// The pixels of a page's picture.
class PixelGrid
{
public:
    PixelGrid(double page_height, int dpi) : height_(page_height), scale_(dpi / 72.0) {}

    // All pixels that the rectangle touches; `thickness` of them where it lies between two.
    Area area(const Rect& rect, int thickness = 1) const;

private:
    double height_, scale_;
};

}
