#pragma once

#include <array>
#include <string>
#include <tuple>

namespace tarvik {

// A colour of 0 to 255 a channel with an alpha of 0 to 1. Two colours are equal whatever their alpha.
class Color
{
public:
    Color() : Color(0, 0, 0) {}
    Color(int r, int g, int b, double a = 1.0); // throws ValueError

    int r() const { return r_; }
    int g() const { return g_; }
    int b() const { return b_; }
    double a() const { return a_; }
    std::tuple<int, int, int, double> rgba() const { return {r_, g_, b_, a_}; }
    std::array<int, 3> rgb() const { return {r_, g_, b_}; }
    std::array<int, 3> bgr() const { return {b_, g_, r_}; } // the order of screens

    bool operator==(const Color& other) const { return rgb() == other.rgb(); }
    std::string text_form() const; // <Color RGBA (255, 0, 0, 1.0)/>

private:
    int r_, g_, b_;
    double a_;
};

}

template <>
struct std::hash<tarvik::Color>
{
    std::size_t operator()(const tarvik::Color& color) const noexcept
    {
        return static_cast<std::size_t>((color.r() << 16) | (color.g() << 8) | color.b());
    }
};
