#pragma once

#include "tarvik/device/desktop/monitor.h"
#include "tarvik/device/desktop/x11_focus.h"

#include <opencv2/core.hpp>
#include <vector>

namespace tarvik {

// The windows that robots neither see nor work, with what the window manager puts around them: those of the
// editor that started them, and the terminal in which it all began. That one shows every step with the texts
// that it looks for, and its shell would run what is typed.
class X11HiddenWindows
{
public:
    X11HiddenWindows(bool is_beside_editor, xcb_window_t terminal);

    // Where they are seen on the monitor: other than 0. Empty when they are nowhere there.
    cv::Mat on(const Monitor& monitor);
    bool cover(const Point& place); // of the pointer

    bool include(xcb_window_t window) { return holds_marked(window, FRAMES); }

    // When one of them has the focus, the window that the user worked with before gets it.
    void leave_focus();

private:
    static constexpr int FRAMES = 2; // that window managers put around a window

    struct Window
    {
        bool is_hidden;
        std::vector<cv::Rect> areas;
    };

    void look();
    Window read(xcb_window_t window);
    std::vector<std::uint32_t> property(xcb_window_t window, xcb_atom_t name)
    {
        return numbers_of(connection_, window, name);
    }
    bool is_marked(xcb_window_t window)
    {
        return window == terminal_ || (is_beside_editor_ && !property(window, mark_).empty());
    }
    bool holds_marked(xcb_window_t window, int levels);
    const Window* topmost_at(const cv::Point& place) const; // null on the desktop itself
    bool have_focus();
    void point_elsewhere();
    bool takes_keys(xcb_window_t window);
    xcb_window_t topmost_of_others();

    X11Connection connection_; // its events are those of the windows
    const xcb_atom_t mark_;
    const bool is_beside_editor_;
    const xcb_window_t terminal_;
    std::vector<Window> windows_; // the lowest first
    bool is_known_ = false;
};

}
