#pragma once

#include "tarvik/record/record.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <utility>

namespace tarvik {

// A pixel position; x grows to the right, y grows downwards.
struct Point
{
    int x = 0;
    int y = 0;

    std::pair<int, int> xy() const { return {x, y}; }
    int length() const; // whole pixels, rounded down
    int distance_to(const Point& other) const { return (*this - other).length(); }
    Point move(int offset_x, int offset_y) const { return {x + offset_x, y + offset_y}; }
    Point scale(double scale_x, double scale_y) const; // rounds towards zero

    Point operator+(const Point& other) const { return {x + other.x, y + other.y}; }
    Point operator-(const Point& other) const { return {x - other.x, y - other.y}; }
    Point operator*(double factor) const { return scale(factor, factor); }
    friend Point operator*(double factor, const Point& point) { return point * factor; }
    bool operator==(const Point&) const = default;

    std::string text_form() const;  // [3, 4]
    std::string debug_form() const; // Point[3, 4]
    static const RecordType& record_type();
};

// The size of a screen or picture, at least one pixel each way.
struct UiSize
{
    int width = 1;
    int height = 1;

    UiSize() = default;
    UiSize(int width, int height); // throws ValidationError

    std::int64_t area() const { return std::int64_t(width) * height; }
    bool operator==(const UiSize&) const = default;

    static const RecordType& record_type();
};

// A rectangle on the screen: the columns from x_min up to, not including, x_max, and the rows likewise.
// Building or reading one checks that it is not empty; setting its members afterwards checks nothing.
struct Area
{
    int x_min = 0;
    int y_min = 0;
    int x_max = 1;
    int y_max = 1;

    Area() = default;
    Area(int x_min, int y_min, int x_max, int y_max); // throws ValidationError when it would be empty
    static Area from_points(const Point& p1, const Point& p2);

    int width() const { return x_max - x_min; }
    int height() const { return y_max - y_min; }
    std::int64_t area() const { return std::int64_t(width()) * height(); }

    Point upper_left_point() const { return {x_min, y_min}; }
    Point upper_middle_point() const { return {middle_x(), y_min}; }
    Point upper_right_point() const { return {x_max, y_min}; }
    Point center_left_point() const { return {x_min, middle_y()}; }
    Point center_point() const { return {middle_x(), middle_y()}; }
    Point center_right_point() const { return {x_max, middle_y()}; }
    Point bottom_left_point() const { return {x_min, y_max}; }
    Point bottom_middle_point() const { return {middle_x(), y_max}; }
    Point bottom_right_point() const { return {x_max, y_max}; }

    // Touching edges count, unless strict.
    bool is_intersecting(const Area& other, bool strict = false) const;
    bool is_inside(const Area& other, bool strict = false) const;

    std::optional<Area> overlap(const Area& other) const; // nothing when the areas are apart or only touch
    Area intersection(const Area& other) const;           // the same, but throws ValidationError for nothing
    double iou(const Area& other) const;                  // intersection over union, 0 to 1
    double area_inside_to_full_ratio(const Area& other) const;
    std::pair<double, double> axes_inside_to_reference_ratio(const Area& other) const;

    Area translate(int dx, int dy) const;
    Area copy(const ValueMap& changes) const; // deprecated: set the members of a plain copy

    std::string text_form() const; // <Area [10, 20],[110, 60]/>
    static const RecordType& record_type();

private:
    int middle_x() const { return (x_min + x_max) >> 1; }
    int middle_y() const { return (y_min + y_max) >> 1; }
};

// Compares rectangles only, also when one of the two is a box.
inline bool operator==(const Area& a, const Area& b)
{
    return a.x_min == b.x_min && a.y_min == b.y_min && a.x_max == b.x_max && a.y_max == b.y_max;
}

}

template <>
struct std::hash<tarvik::Area>
{
    std::size_t operator()(const tarvik::Area& area) const noexcept;
};

template <>
struct std::hash<tarvik::Point>
{
    std::size_t operator()(const tarvik::Point& point) const noexcept;
};
