#pragma once

#include "tarvik/geometry/area.h"

#include <string_view>
#include <vector>

namespace tarvik {

// A rectangle of the desktop, in the coordinates of the pointer.
struct Monitor
{
    int left = 0, top = 0, width = 0, height = 0;

    bool operator==(const Monitor&) const = default;
    static const RecordType& record_type();
};

Monitor around(const std::vector<Monitor>& monitors);

// How a robot sees and reaches one monitor.
struct MonitorView
{
    Monitor monitor;  // its size is that of the robot's pictures
    double scale = 1; // from the picture to the pointer

    Point pointer_position(const Point& pixel) const
    {
        return (pixel * scale).move(monitor.left, monitor.top);
    }
    Point pixel_at(const Point& position) const
    {
        return position.move(-monitor.left, -monitor.top) * (1 / scale);
    }
};

// Windows tells the place of a monitor beside the primary one in physical pixels, but its size in zoomed
// ones. The left edge is then taken for its physical width, which is true directly left of the primary
// monitor.
MonitorView view_of(const Monitor& monitor, std::string_view system);

}
