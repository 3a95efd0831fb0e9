/*
 * Finds which part of a page the window shows and maps screenshot pixels onto it. view_of_window
 * runs the script in a world of its own, view_from reads the list that comes back, and page_point
 * calculates with the result.
 */
#include "tarvik/device/web/page_view.h"

#include "tarvik/device/web/page_scripts.h"

namespace tarvik {

// In Chromium `innerWidth` counts the scroll bar, as the picture does, and knows the page's zoom.
const std::string VIEW_EXPRESSION =
    std::string("(() => {") + page_scripts::FOCUSED + page_scripts::OPEN_FIELD + R"(
    const view = window.visualViewport || {offsetLeft: 0, offsetTop: 0, scale: 1};
    return [view.offsetLeft, view.offsetTop, innerWidth / view.scale, document.visibilityState == "visible", Boolean(openField())];
})())";

std::optional<PageView> view_of_window(const std::string& window, const RunDevtools& run)
{
    Value world = run("Page.createIsolatedWorld", {{"frameId", window}, {"worldName", "tarvik"}});
    if (world.is_null())
        return {};
    Value answer = run("Runtime.evaluate", {{"contextId", world["executionContextId"]},
                                            {"expression", VIEW_EXPRESSION},
                                            {"returnByValue", true}});
    return view_from(answer["result"]["value"]);
}

std::optional<PageView> view_from(const Value& numbers)
{
    if (!numbers.is_list())
        return {};
    const ValueList& list = numbers.as_list();
    // The fifth entry may be missing and then counts as false; the first four are needed.
    return PageView{list.at(0).as_number(), list.at(1).as_number(), list.at(2).as_number(),
                    list.at(3).as_bool(), list.size() > 4 && list.at(4).as_bool()};
}

Point page_point(const Point& pixel, int screenshot_width, const PageView& view)
{
    // A view 1280 wide on a screenshot of 2560 gives 0.5, so pixel 300 lies 150 right of the
    // view's left edge. The same factor serves for the height, and screenshot_width must not be 0.
    double scale = view.width / screenshot_width;
    return {static_cast<int>(view.left + pixel.x * scale), static_cast<int>(view.top + pixel.y * scale)};
}

}
