/*
 * Finds the rectangle that a clipping path leaves visible on the page. The path is split at each
 * 'm' into parts, each part is moved to the page and tested for being an upright rectangle, and
 * the results are joined into one that surrounds them.
 */
#include "tarvik/pdf/page_clip.h"

#include <algorithm>
#include <string>

namespace tarvik::pdf {

namespace {

using Path = std::span<const PaintedPath::Point>;

std::optional<Rect> upright_rectangle(Path path, const Matrix& to_page)
{
    std::string kinds;
    // Six points are enough to tell: a sixth makes the text differ from both patterns.
    for (const PaintedPath::Point& point : path.first(std::min<std::size_t>(path.size(), 6)))
        kinds += point.kind;
    if (kinds != "mlllh" && kinds != "mllll")
        return {};
    double x[5], y[5];
    for (std::size_t i = 0; i < 5; ++i) {
        // An 'h' has no place of its own; it leads back to the first point.
        const PaintedPath::Point& point = path[path[i].kind == 'h' ? 0 : i];
        x[i] = to_page.x(point.x, point.y);
        y[i] = to_page.y(point.x, point.y);
    }
    bool is_closed = x[0] == x[4] && y[0] == y[4];
    // The first side may run up or along. Tested after the matrix, so a rectangle that is tilted
    // on the page does not count.
    bool is_upright = (x[0] == x[1] && y[1] == y[2] && x[2] == x[3] && y[3] == y[0]) ||
                      (y[0] == y[1] && x[1] == x[2] && y[2] == y[3] && x[3] == x[0]);
    if (!is_closed || !is_upright)
        return {};
    return Rect{std::min(x[0], x[2]), std::min(y[0], y[2]), std::max(x[0], x[2]), std::max(y[0], y[2])};
}

Rect around(const Rect& a, const Rect& b)
{
    return {std::min(a.left, b.left), std::min(a.bottom, b.bottom), std::max(a.right, b.right),
            std::max(a.top, b.top)};
}

}

std::optional<Rect> shown_through(Path path, const Matrix& to_page)
{
    std::optional<Rect> shown; // several rectangles show what lies in any of them
    for (auto begin = path.begin(); begin != path.end();) {
        auto end = std::find_if(begin + 1, path.end(), [](auto& point) { return point.kind == 'm'; });
        // A lone 'm' encloses nothing and is passed over.
        if (end - begin > 1) {
            auto rectangle = upright_rectangle({begin, end}, to_page);
            // One part of another shape makes the whole path cut nothing.
            if (!rectangle)
                return {};
            shown = shown ? around(*shown, *rectangle) : *rectangle;
        }
        begin = end;
    }
    return shown;
}

}
