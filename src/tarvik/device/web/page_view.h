#pragma once

#include "tarvik/geometry/area.h"
#include "tarvik/record/value.h"

#include <functional>
#include <optional>
#include <string>

namespace tarvik {

// The part of a page that a browser window shows, in the page's own pixels.
struct PageView
{
    double left = 0, top = 0, width = 1;
    bool is_visible = true;     // false for a tab behind another one
    bool is_below_list = false; // which the browser itself draws over the page
};

// Where a pixel of a screenshot lies in the window, in the page's pixels. They differ where the page is
// zoomed or the display has a high density.
Point page_point(const Point& pixel, int screenshot_width, const PageView& view);

// Runs a command of Chromium's own; null where there is none.
using RunDevtools = std::function<Value(const std::string& command, const ValueMap& parameters)>;

// Asks where no variable of the page can get in the way, whatever its name. Nothing when the page is just
// changing, or the browser is no Chromium.
std::optional<PageView> view_of_window(const std::string& window, const RunDevtools& run);

// For other browsers: the numbers that a script in the page gives.
extern const std::string VIEW_EXPRESSION;
std::optional<PageView> view_from(const Value& numbers);

}
