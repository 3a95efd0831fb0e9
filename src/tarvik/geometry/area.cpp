/*
 * Computes with whole-pixel points, sizes and rectangles: overlaps, shares, shifts, text forms,
 * record descriptions and hashes. One check for empty rectangles serves both the Area constructor
 * and the reading of records, so both refuse the same edges. An overlap is tested strictly before
 * the intersection is built, since building an empty one would throw.
 */
#include "tarvik/geometry/area.h"

#include "tarvik/base/host.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace tarvik {

namespace {

// Reports one problem at most, x before y: the edges 5, 9, 5, 2 name only x_min=5 and x_max=5.
void check(const Area& area, Problems& problems)
{
    if (area.x_min >= area.x_max)
        problems.add(fmt::format("x_min={} must be less than x_max={}", area.x_min, area.x_max));
    else if (area.y_min >= area.y_max)
        problems.add(fmt::format("y_min={} must be less than y_max={}", area.y_min, area.y_max));
}

// The length that two stretches of one axis share; 0 when they are apart or only touch.
std::int64_t shared_length(int a1, int a2, int b1, int b2)
{
    // Widened before subtracting, so ends that lie far apart cannot overflow an int. 0 to 10 and
    // 15 to 20 give 10 - 15 = -5, hence 0.
    return std::max(std::int64_t(0), std::int64_t(std::min(a2, b2)) - std::max(a1, b1));
}

std::size_t mix(std::size_t hash, int number)
{
    // The cast keeps a negative number from spreading its sign into the upper bits of a wider
    // hash; multiplying after each number makes their order count.
    return (hash ^ static_cast<std::uint32_t>(number)) * 0x9E3779B97F4A7C15u;
}

}

int Point::length() const
{
    // hypot works in double, so the squares cannot overflow an int.
    return static_cast<int>(std::hypot(x, y));
}

Point Point::scale(double scale_x, double scale_y) const
{
    // The products must fit an int; -3 times 0.5 is -1.5 and becomes -1.
    return {static_cast<int>(x * scale_x), static_cast<int>(y * scale_y)};
}

std::string Point::text_form() const
{
    return fmt::format("[{}, {}]", x, y);
}

std::string Point::debug_form() const
{
    return "Point" + text_form();
}

const RecordType& Point::record_type()
{
    static const RecordType type =
        RecordBuilder<Point>("Point").field("x", &Point::x).required().field("y", &Point::y).required();
    return type;
}

UiSize::UiSize(int width, int height) : width(width), height(height)
{
    if (width < 1 || height < 1)
        throw ValidationError("UiSize",
                              {{width < 1 ? "width" : "height",
                                fmt::format("must be at least 1, not {}", width < 1 ? width : height)}});
}

const RecordType& UiSize::record_type()
{
    // clang-format off
    static const RecordType type = RecordBuilder<UiSize>("UiSize")
        .field("width", &UiSize::width).required().min(1)
        .field("height", &UiSize::height).required().min(1);
    // clang-format on
    return type;
}

Area::Area(int x_min, int y_min, int x_max, int y_max)
    : x_min(x_min), y_min(y_min), x_max(x_max), y_max(y_max)
{
    Problems problems;
    check(*this, problems);
    if (!problems.empty())
        throw ValidationError("Area", problems.take());
}

Area Area::from_points(const Point& p1, const Point& p2)
{
    // Any two opposite corners will do: (10, 5) and (2, 9) give [2, 5],[10, 9]. Points that share
    // an x or a y make the constructor throw.
    return {std::min(p1.x, p2.x), std::min(p1.y, p2.y), std::max(p1.x, p2.x), std::max(p1.y, p2.y)};
}

bool Area::is_intersecting(const Area& other, bool strict) const
{
    // Strict asks for at least one shared pixel: 0 to 10 and 10 to 20 on x fail here but pass the
    // test below.
    if (strict)
        return x_max > other.x_min && other.x_max > x_min && y_max > other.y_min && other.y_max > y_min;
    return x_max >= other.x_min && other.x_max >= x_min && y_max >= other.y_min && other.y_max >= y_min;
}

bool Area::is_inside(const Area& other, bool strict) const
{
    if (strict)
        return x_min > other.x_min && y_min > other.y_min && other.x_max > x_max && other.y_max > y_max;
    return x_min >= other.x_min && y_min >= other.y_min && other.x_max >= x_max && other.y_max >= y_max;
}

std::optional<Area> Area::overlap(const Area& other) const
{
    if (!is_intersecting(other, true))
        return std::nullopt;
    return intersection(other);
}

Area Area::intersection(const Area& other) const
{
    return {std::max(x_min, other.x_min), std::max(y_min, other.y_min), std::min(x_max, other.x_max),
            std::min(y_max, other.y_max)};
}

double Area::iou(const Area& other) const
{
    // Two 10x10 areas shifted by 5 on x share 50 of 100 + 100 - 50 = 150 pixels, a third. Areas
    // that are apart give 0 without an Area being built.
    std::int64_t common = shared_length(x_min, x_max, other.x_min, other.x_max) *
                          shared_length(y_min, y_max, other.y_min, other.y_max);
    return static_cast<double>(common) / static_cast<double>(area() + other.area() - common);
}

double Area::area_inside_to_full_ratio(const Area& other) const
{
    // Relative to this area, so swapping the two changes the result: 10x10 within 100x100 gives 1,
    // the reverse 0.01.
    auto common = overlap(other);
    return common ? static_cast<double>(common->area()) / static_cast<double>(area()) : 0.0;
}

std::pair<double, double> Area::axes_inside_to_reference_ratio(const Area& other) const
{
    auto common = overlap(other);
    // Areas that share columns but no rows get 0 on both axes.
    if (!common)
        return {0.0, 0.0};
    return {static_cast<double>(common->width()) / width(), static_cast<double>(common->height()) / height()};
}

Area Area::translate(int dx, int dy) const
{
    // Changing a plain copy skips the check; the same shift on both edges keeps the size, provided
    // the sums fit an int.
    Area moved = *this;
    moved.x_min += dx;
    moved.y_min += dy;
    moved.x_max += dx;
    moved.y_max += dy;
    return moved;
}

Area Area::copy(const ValueMap& changes) const
{
    warn_deprecated("The method 'copy' will be removed. Use 'model_copy' with 'update' instead.");
    ValueMap fields = to_value(*this).as_map();
    // A null leaves the field as it was. The edges are checked in from_value, once all changes are
    // in, so x_min and x_max may move past their old values together.
    for (const auto& [name, value] : changes)
        if (!value.is_null())
            fields.set(name, value);
    return from_value<Area>(fields);
}

std::string Area::text_form() const
{
    return fmt::format("<Area [{}, {}],[{}, {}]/>", x_min, y_min, x_max, y_max);
}

const RecordType& Area::record_type()
{
    // clang-format off
    static const RecordType type = RecordBuilder<Area>("Area")
        .field("x_min", &Area::x_min).required()
        .field("y_min", &Area::y_min).required()
        .field("x_max", &Area::x_max).required()
        .field("y_max", &Area::y_max).required()
        .after([](Area& area, Problems& problems) { check(area, problems); });
    // clang-format on
    return type;
}

}

// Uses the same four members as operator==, so equal areas get equal hashes.
std::size_t std::hash<tarvik::Area>::operator()(const tarvik::Area& area) const noexcept
{
    return tarvik::mix(tarvik::mix(tarvik::mix(tarvik::mix(0, area.x_min), area.y_min), area.x_max),
                       area.y_max);
}

std::size_t std::hash<tarvik::Point>::operator()(const tarvik::Point& point) const noexcept
{
    return tarvik::mix(tarvik::mix(0, point.x), point.y);
}
