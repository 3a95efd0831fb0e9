#pragma once

#include "tarvik/device/web/browser_session.h"

#include <optional>
#include <string>

namespace tarvik {

// What the browser itself draws over a page when a field is opened: the entries of a `<select>`, a calendar,
// colours. It is on the pictures, but clicks go through it to the page behind.
class BrowserList
{
public:
    explicit BrowserList(BrowserSession& session) : session_(session) {}

    // In the window, in the page's pixels; nothing where none is open, or the browser doesn't tell.
    std::optional<Area> place();
    // Chooses the entry there that reads so, and closes the list. Throws a RuntimeError when there is none.
    void choose(const std::string& text, const Area& list, const Point& place);
    void close();

private:
    BrowserSession& session_;
};

}
