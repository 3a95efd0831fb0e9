#pragma once

#include "tarvik/device/desktop/x11_connection.h"

#include <vector>

namespace tarvik {

// Notices that a dialog takes a click from the window behind it. Tk tells nobody which of its dialogs do so,
// but grabs the pointer for such a dialog while it looks at a click, which windows are told of.
class X11TakenClick
{
public:
    void watch(const std::vector<xcb_window_t>& dialogs); // before the click
    bool is_watching() const { return !dialogs_.empty(); }
    xcb_window_t taker(); // none until the program has looked at the click

private:
    X11Connection connection_; // of its own: others throw events away
    std::vector<xcb_window_t> dialogs_;
};

}
