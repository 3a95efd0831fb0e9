#pragma once

#include "tarvik/device/desktop/x11_connection.h"

#include <vector>

namespace tarvik {

// Notices that a dialog takes a click from the window behind it. Some toolkits tell nobody which of their
// dialogs do so. But Tk grabs the pointer for such a dialog while it looks at a click, and FOX takes the
// focus back to it, which windows are told of.
class X11TakenClick
{
public:
    void watch(const std::vector<xcb_window_t>& dialogs); // before the click
    bool is_watching() const { return !dialogs_.empty(); }
    xcb_window_t taker(); // none until the program has looked at the click

private:
    bool has_owner(xcb_window_t window);

    X11Connection connection_; // of its own: others throw events away
    std::vector<xcb_window_t> dialogs_;
    xcb_window_t left_by_focus_ = XCB_NONE;
};

}
