/*
 * Turns a rectangle on a page, measured from the bottom, into whole pixels counted from the top,
 * rounded outwards to cover all it touches.
 */
#include "tarvik/pdf/pixel_grid.h"

#include <algorithm>
#include <cmath>

namespace tarvik::pdf {

namespace {

int whole_pixel(double position)
{
    // Converting a double that does not fit into an int is undefined, hence the limit.
    constexpr double FAR = 1e6; // beyond every page
    return static_cast<int>(std::clamp(position, -FAR, FAR));
}

}

Area PixelGrid::area(const Rect& rect, int thickness) const
{
    constexpr double ROUNDING = 1e-6; // 72 points are 200 pixels, not a bit more
    auto first = [&](double position) { return whole_pixel(std::floor(position * scale_ + ROUNDING)); };
    auto last = [&](double position) { return whole_pixel(std::ceil(position * scale_ - ROUNDING)); };
    // A line without width at pixel 100 and a thickness of 2 reaches from 100 to 102.
    auto stretched = [&](int begin, int end) { return end > begin ? end : begin + thickness; };
    auto [left, right] = std::minmax({rect.left, rect.right});
    auto [top, bottom] = std::minmax({height_ - rect.top, height_ - rect.bottom});
    int x = first(left), y = first(top);
    return Area(x, y, stretched(x, last(right)), stretched(y, last(bottom)));
}

}
