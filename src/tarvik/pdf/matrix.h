#pragma once

#include "tarvik/pdf/file.h"

namespace tarvik::pdf {

// x' = a x + c y + e, y' = b x + d y + f
struct Matrix
{
    double a = 1, b = 0, c = 0, d = 1, e = 0, f = 0;

    // First this one, then the other.
    Matrix operator*(const Matrix& next) const
    {
        return {.a = a * next.a + b * next.c,
                .b = a * next.b + b * next.d,
                .c = c * next.a + d * next.c,
                .d = c * next.b + d * next.d,
                .e = e * next.a + f * next.c + next.e,
                .f = e * next.b + f * next.d + next.f};
    }
    double x(double px, double py) const { return a * px + c * py + e; }
    double y(double px, double py) const { return b * px + d * py + f; }
};

// From the coordinates of the file to those of the page as it is shown, whose lower left corner is (0, 0).
inline Matrix to_shown_page(const PageBox& box)
{
    switch (box.rotation) {
    case 90:
        return {0, -1, 1, 0, -box.y, box.x + box.width};
    case 180:
        return {-1, 0, 0, -1, box.x + box.width, box.y + box.height};
    case 270:
        return {0, 1, -1, 0, box.y + box.height, -box.x};
    default:
        return {1, 0, 0, 1, -box.x, -box.y};
    }
}

inline Matrix from_shown_page(const PageBox& box)
{
    switch (box.rotation) {
    case 90:
        return {0, 1, -1, 0, box.x + box.width, box.y};
    case 180:
        return {-1, 0, 0, -1, box.x + box.width, box.y + box.height};
    case 270:
        return {0, -1, 1, 0, box.x, box.y + box.height};
    default:
        return {1, 0, 0, 1, box.x, box.y};
    }
}

}
