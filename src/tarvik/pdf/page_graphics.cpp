/*
 * Turns the painted paths of a page into boxes for level and upright edges and for rectangles.
 * Each path is cut into subpaths, and a subpath counts only if it is a single straight line or a
 * four-sided outline parallel to the page. Curves, slanted lines and other shapes leave nothing
 * behind. Points come in page space, and the grid turns them into the areas of the boxes.
 */
#include "tarvik/pdf/page_graphics.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <span>

namespace tarvik::pdf {

namespace {

class GraphicsReader
{
public:
    explicit GraphicsReader(const PixelGrid& grid) : grid_(grid) {}

    // Cuts the path before each m, so "m l m l" gives two lines. The search starts at begin + 1 to
    // pass the subpath's own m, which also keeps the loop moving.
    void read(const PaintedPath& path)
    {
        for (auto begin = path.points.begin(); begin != path.points.end();) {
            auto end =
                std::find_if(begin + 1, path.points.end(), [](auto& point) { return point.kind == 'm'; });
            read(path, {begin, end});
            begin = end;
        }
    }

    Graphics graphics;

private:
    void read(const PaintedPath& path, std::span<const PaintedPath::Point> points)
    {
        // A closing h adds no corner. A rectangle then has four points, or five if it returns to
        // its start.
        while (!points.empty() && points.back().kind == 'h')
            points = points.first(points.size() - 1);
        bool is_straight =
            points.size() > 1 && points[0].kind == 'm' &&
            std::ranges::all_of(points.subspan(1), [](auto& point) { return point.kind == 'l'; });
        if (is_straight && points.size() == 2)
            add_edge(path, points[0].x, points[0].y, points[1].x, points[1].y);
        else if (is_straight && (points.size() == 4 || points.size() == 5))
            add_rectangle(path, points);
    }

    void add_rectangle(const PaintedPath& path, std::span<const PaintedPath::Point> points)
    {
        // Rounding to thousandths merges corners that differ by noise: 10.0001 and 10.0004 both
        // become 10. A turned rectangle has more than two values on an axis and a flat one has
        // fewer, so both are left out.
        std::set<double> xs, ys;
        Rect rect{points[0].x, points[0].y, points[0].x, points[0].y};
        for (const PaintedPath::Point& point : points) {
            xs.insert(std::round(point.x * 1000) / 1000);
            ys.insert(std::round(point.y * 1000) / 1000);
            rect = {std::min(rect.left, point.x), std::min(rect.bottom, point.y),
                    std::max(rect.right, point.x), std::max(rect.top, point.y)};
        }
        if (xs.size() != 2 || ys.size() != 2)
            return;
        BoundBox box = BoundBox::from_area(grid_.area(rect), TarvikCoreElementLabels::AREA_TYPE_BOX);
        box.score = 1.0;
        box.extra_data = {{"stroke", path.is_stroked}, {"fill", path.is_filled}};
        graphics.rects.push_back(std::move(box));

        // The sides become edges even if the path is only filled.
        double left = *xs.begin(), right = *xs.rbegin(), bottom = *ys.begin(), top = *ys.rbegin();
        add_edge(path, left, bottom, right, bottom);
        add_edge(path, left, top, right, top);
        add_edge(path, left, bottom, left, top);
        add_edge(path, right, bottom, right, top);
    }

    void add_edge(const PaintedPath& path, double x0, double y0, double x1, double y1)
    {
        // From (10, 20) to (200, 20.3) is still level; to (200, 21) it is neither level nor
        // upright and is dropped.
        constexpr double LEVEL = 0.5; // points
        bool is_horizontal = std::abs(y0 - y1) < LEVEL;
        if (!is_horizontal && std::abs(x0 - x1) >= LEVEL)
            return;
        // A hairline of width 0 still gets thickness 1, while "width" below keeps the value of the
        // path.
        int thickness = static_cast<int>(std::nearbyint(std::clamp(path.line_width, 1.0, 1000.0)));
        Area area = grid_.area({x0, y0, x1, y1}, thickness);
        BoundBox edge = BoundBox::from_area(area, TarvikCoreElementLabels::LINE);
        edge.score = 1.0;
        edge.extra_data = {{std::string(Keys::EDGE_ORIENTATION_KEY),
                            std::string(is_horizontal ? Keys::EDGE_ORIENTATION_HORIZONTAL
                                                      : Keys::EDGE_ORIENTATION_VERTICAL)},
                           {"width", path.line_width}};
        graphics.edges.push_back(std::move(edge));
    }

    using Keys = BBoxExtraConstants;
    const PixelGrid& grid_;
};

}

Graphics graphics_of(const PageContent& page, const PixelGrid& grid)
{
    GraphicsReader reader(grid);
    for (const PaintedPath& path : page.paths)
        reader.read(path);
    return std::move(reader.graphics);
}

}
