/*
 * Computes the rectangle that encloses several monitors, and the view that maps one monitor's
 * picture to the pointer.
 */
#include "tarvik/device/desktop/monitor.h"

#include <algorithm>
#include <cstdlib>

namespace tarvik {

const RecordType& Monitor::record_type()
{
    static const RecordType type =
        RecordBuilder<Monitor>("Monitor").fields(TARVIK_MEMBERS(Monitor, left, top, width, height));
    return type;
}

Monitor around(const std::vector<Monitor>& monitors)
{
    // Throws std::out_of_range for an empty list.
    Monitor all = monitors.at(0);
    for (const Monitor& monitor : monitors) {
        // The far edges come first, because they need the old left and top.
        int right = std::max(all.left + all.width, monitor.left + monitor.width);
        int bottom = std::max(all.top + all.height, monitor.top + monitor.height);
        all.left = std::min(all.left, monitor.left);
        all.top = std::min(all.top, monitor.top);
        all.width = right - all.left;
        all.height = bottom - all.top;
    }
    return all;
}

MonitorView view_of(const Monitor& monitor, std::string_view system)
{
    // A left edge of 0 would make the zoom 0 and its inverse infinite.
    if (monitor.left == 0 || system != "windows")
        return {monitor};
    // Left -1920 and width 1536 give zoom 1.25, scale 0.8 and a picture 1920 wide.
    double zoom = std::abs(monitor.left) / static_cast<double>(monitor.width);
    MonitorView view{monitor, 1 / zoom};
    view.monitor.width = static_cast<int>(monitor.width * zoom);
    view.monitor.height = static_cast<int>(monitor.height * zoom);
    return view;
}

}
