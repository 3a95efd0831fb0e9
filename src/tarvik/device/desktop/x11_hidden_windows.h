#pragma once

#include "tarvik/device/desktop/monitor.h"
#include "tarvik/device/desktop/x11_connection.h"

#include <opencv2/core.hpp>
#include <vector>

namespace tarvik {

// The editor's windows, with what the window manager puts around them. The robots that an editor starts
// neither see nor work them.
class X11HiddenWindows
{
public:
    X11HiddenWindows();

    // Where they are seen on the monitor: other than 0. Empty when they are nowhere there.
    cv::Mat on(const Monitor& monitor);
    bool cover(const Point& place); // of the pointer

    // When one of them has the focus, the window that the user worked with before gets it.
    void leave_focus();

private:
    struct Window
    {
        bool is_hidden;
        std::vector<cv::Rect> areas;
    };

    void look();
    Window read(xcb_window_t window);
    std::vector<xcb_window_t> inside(xcb_window_t window);
    std::vector<std::uint32_t> property(xcb_window_t window, xcb_atom_t name);
    bool is_marked(xcb_window_t window) { return !property(window, mark_).empty(); }
    bool holds_marked(xcb_window_t window, int levels);
    bool have_focus();
    bool takes_keys(xcb_window_t window);
    xcb_window_t topmost_of_others();
    void activate(xcb_window_t window);

    X11Connection connection_; // its events are those of the windows
    const xcb_atom_t mark_;
    std::vector<Window> windows_; // the lowest first
    bool is_known_ = false;
};

}
