#pragma once

namespace tarvik::pdf {

// x' = a x + c y + e, y' = b x + d y + f
struct Matrix
{
    double a = 1, b = 0, c = 0, d = 1, e = 0, f = 0;

    // First this one, then the other.
    Matrix operator*(const Matrix& next) const
    {
        return {a * next.a + b * next.c, a * next.b + b * next.d,          c * next.a + d * next.c,
                c * next.b + d * next.d, e * next.a + f * next.c + next.e, e * next.b + f * next.d + next.f};
    }
    double x(double px, double py) const { return a * px + c * py + e; }
    double y(double px, double py) const { return b * px + d * py + f; }
};

}
