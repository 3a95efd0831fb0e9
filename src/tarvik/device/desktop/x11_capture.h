#pragma once

#include "tarvik/device/desktop/monitor.h"
#include "tarvik/device/desktop/x11_connection.h"
#include "tarvik/device/desktop/x11_hidden_windows.h"
#include "tarvik/image/screen.h"

namespace tarvik {

// Takes pictures of the desktop. While nothing is drawn there, it hands out the same one again.
class X11Capture
{
public:
    // Without the hidden windows, where there are any. ValueError for a desktop with few colours.
    X11Capture(X11Connection& connection, X11HiddenWindows* hidden);
    ~X11Capture();

    Screen capture(const Monitor& area);

private:
    class SharedPixels;

    bool was_drawn();
    Screen take(const Monitor& monitor);

    X11Connection& connection_;
    X11HiddenWindows* const hidden_;
    const bool shares_memory_;
    std::unique_ptr<SharedPixels> shared_;
    std::uint32_t drawing_ = 0; // collects what is drawn; 0 = the server cannot tell
    std::uint8_t drawing_event_ = 0;

    Monitor area_;
    Screen last_;
    double last_look_ = 0;
};

}
