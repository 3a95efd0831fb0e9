#include "local_cloud/pixels/shapes.h"

#include "local_cloud/pixels/boxes.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace tarvik::local_cloud {
namespace {

constexpr int LEAST_SIDE = 9;
constexpr int GREATEST_SMALL_SIDE = 64; // of shapes that are ink: check boxes, radio buttons, toggles
constexpr int GREATEST_RADIUS = 40;
constexpr int GREATEST_BORDER = 4;

// How far the outline is away from the sides of the bounding box, row by row.
struct Outline
{
    std::vector<int> left, right;
};

std::optional<Outline> outline(const cv::Mat& labels, int label, const cv::Rect& box)
{
    Outline found;
    // No row of a round shape begins further inside; letters and odd figures are given up early.
    int furthest = std::min({box.width / 2, box.height / 2 + 1, GREATEST_RADIUS + 1});
    for (int y = box.y; y < box.y + box.height; ++y) {
        const int* row = labels.ptr<int>(y) + box.x;
        int left = 0, right = 0;
        while (left <= furthest && row[left] != label)
            ++left;
        while (right <= furthest && row[box.width - 1 - right] != label)
            ++right;
        if (left > furthest || right > furthest)
            return {};
        found.left.push_back(left);
        found.right.push_back(right);
    }
    return found;
}

// The cursor of a field may touch the field's side.
void without_cursor(std::vector<int>& side)
{
    constexpr int GREATEST_WIDTH = 4;
    auto begin = std::ranges::find_if(side, [](int inset) { return inset != 0; });
    auto end = std::find(begin, side.end(), 0);
    if (begin != side.begin() && end != side.end() && *begin <= GREATEST_WIDTH &&
        std::count(begin, end, *begin) == end - begin)
        std::fill(begin, end, 0);
}

// How far a round corner lies inside at a distance from the end of the shape.
double inset(int radius, double from_end)
{
    double up = std::clamp(radius - from_end, 0.0, double(radius));
    return radius - std::sqrt(radius * radius - up * up);
}

// How far a row's end lies outside of what a round corner can look like. The arc crosses the row between
// its two insets, and smoothing may count the pixels that it half covers in or out.
double misfit(int found, int radius, int row, int height)
{
    constexpr double SMOOTHED = 0.8;
    int from_end = std::min(row, height - 1 - row);
    double least = inset(radius, from_end + 1) - SMOOTHED, most = inset(radius, from_end) + SMOOTHED;
    return std::max({0.0, found - most, least - found});
}

// The corner radius whose outline is like this one, or nothing when none is.
std::optional<int> corner_radius(const Outline& sides, const cv::Rect& box)
{
    struct Fit
    {
        double misfit, distance;
        int radius;
        auto operator<=>(const Fit&) const = default;
    };
    Fit best{1e9, 0, 0};
    int most = std::min({(box.width + 1) / 2, (box.height + 1) / 2, GREATEST_RADIUS});
    for (int radius = 0; radius <= most; ++radius) {
        Fit fit{0, 0, radius};
        for (int y = 0; y < box.height; ++y) {
            double expected = inset(radius, std::min(y, box.height - 1 - y) + 0.5);
            for (int found : {sides.left[y], sides.right[y]}) {
                fit.misfit += misfit(found, radius, y, box.height);
                fit.distance += std::abs(found - expected);
            }
        }
        best = std::min(best, fit);
    }
    return best.misfit <= 1 + 0.05 * box.height ? std::optional(best.radius) : std::nullopt;
}

// Walks outwards over a thin line of one colour, if there is one. Gives its thickness.
int border_beside(const FlatAreas& flat, cv::Point from, cv::Point step, int inside)
{
    cv::Rect picture(0, 0, flat.labels.cols, flat.labels.rows);
    for (int i = 1; i <= GREATEST_BORDER + 1; ++i) {
        cv::Point point = from + i * step;
        if (!picture.contains(point))
            return i - 1;
        int area = flat.at(point.x, point.y);
        if (area == inside || is_ground(flat.areas[area]))
            return i - 1;
    }
    return -1; // no border but something drawn
}

// Points along one side of the box; `out` names the side.
std::vector<cv::Point> along_side(const cv::Rect& box, cv::Point out)
{
    constexpr int POINTS = 9;
    std::vector<cv::Point> points;
    for (int i = 1; i <= POINTS; ++i) {
        int x = box.x + box.width * i / (POINTS + 1), y = box.y + box.height * i / (POINTS + 1);
        if (out.x != 0)
            x = out.x < 0 ? box.x : right(box) - 1;
        else
            y = out.y < 0 ? box.y : bottom(box) - 1;
        points.emplace_back(x, y);
    }
    return points;
}

// The thickness that most points along the side agree on.
int border(const FlatAreas& flat, const cv::Rect& box, cv::Point out, int inside)
{
    std::vector<int> votes(GREATEST_BORDER + 2);
    for (cv::Point point : along_side(box, out))
        if (flat.at(point.x, point.y) == inside) // not beside a round corner
            ++votes[border_beside(flat, point, out, inside) + 1];
    auto most = std::max_element(votes.begin(), votes.end());
    return std::max(0, static_cast<int>(most - votes.begin()) - 1);
}

Shape filled_shape(const FlatAreas& flat, int area, const cv::Rect& box, int radius)
{
    int left = border(flat, box, {-1, 0}, area), right = border(flat, box, {1, 0}, area);
    int top = border(flat, box, {0, -1}, area), bottom = border(flat, box, {0, 1}, area);
    Shape shape{.inside = box, .radius = radius, .ground = area};
    shape.box = {box.x - left, box.y - top, box.width + left + right, box.height + top + bottom};
    shape.radius += left;
    return shape;
}

}

std::vector<Shape> find_shapes(const FlatAreas& flat, const Ink& ink)
{
    std::vector<Shape> shapes;
    for (int i = 0; i < static_cast<int>(ink.blots.size()); ++i) {
        const cv::Rect& box = ink.blots[i].box;
        if (std::min(box.width, box.height) < LEAST_SIDE ||
            std::max(box.width, box.height) > GREATEST_SMALL_SIDE)
            continue;
        for (int shadow : {0, 1}) { // a soft one adds a row below
            cv::Rect drawn(box.x, box.y, box.width, box.height - shadow);
            auto sides = outline(ink.labels, i + 1, drawn);
            auto radius = sides ? corner_radius(*sides, drawn) : std::nullopt;
            if (!radius)
                continue;
            shapes.push_back({.box = drawn, .inside = drawn, .radius = *radius});
            break;
        }
    }
    for (int i = 0; i < static_cast<int>(flat.areas.size()); ++i) {
        const FlatArea& area = flat.areas[i];
        if (!is_ground(area) || area.box.width < LEAST_SIDE || area.box.height < LEAST_SIDE)
            continue;
        auto sides = outline(flat.labels, i, area.box);
        if (!sides)
            continue;
        without_cursor(sides->left);
        without_cursor(sides->right);
        if (auto radius = corner_radius(*sides, area.box))
            shapes.push_back(filled_shape(flat, i, area.box, *radius));
    }
    return shapes;
}

}
