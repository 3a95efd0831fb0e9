#pragma once

#include "tarvik/device/web/browser_session.h"

#include <optional>

namespace tarvik {

std::optional<Point> point_in(const Value& answer); // of a script: [x, y]

// What the mouse is about to press; `TextFocus` asks for it, too. The field that loses the cursor by that may
// show a message, or hide one, and so push the element away from the pointer: the page would take the press
// for no click on anything.
class PressedElement
{
public:
    PressedElement(BrowserSession& session, Point point);

    // Where to release the mouse then. Nothing while the element is still below the pointer.
    std::optional<Point> new_place();

private:
    BrowserSession& session_;
    bool leaves_field_ = false;
};

}
