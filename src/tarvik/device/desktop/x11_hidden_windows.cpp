/*
 * Works out which parts of the screen belong to the marked editor windows and the terminal, and
 * takes the keyboard focus away from them. look() keeps a list of the top-level windows and reads
 * it anew once an event has come in on this object's own connection; the mask, the test of a place
 * and the search for a free place start from it. leave_focus() first asks for another program's
 * window to be activated, and falls back on letting the keys follow the pointer.
 */
#include "tarvik/device/desktop/x11_hidden_windows.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/sleep.h"
#include "tarvik/constants/beside_editor.h"
#include "tarvik/device/desktop/x11_focus.h"

#include <algorithm>
#include <opencv2/imgproc.hpp>
#include <ranges>
#include <xcb/shape.h>

namespace tarvik {

namespace {

constexpr double PAUSE = 0.02, TIME_TO_ACTIVATE = 1;
constexpr double TIME_TO_PASS_ON = 0.1; // the focus of a window that has just closed

}

X11HiddenWindows::X11HiddenWindows(bool is_beside_editor, xcb_window_t terminal)
    : mark_(connection_.atom(EDITOR_WINDOW)), is_beside_editor_(is_beside_editor), terminal_(terminal)
{
    // Creating, closing, moving or restacking a top-level window sends an event for this mask,
    // which tells look() that its list is out of date.
    const std::uint32_t events = XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY;
    connection_.check(
        xcb_change_window_attributes_checked(connection_, connection_.root(), XCB_CW_EVENT_MASK, &events));
}

cv::Mat X11HiddenWindows::on(const Monitor& monitor)
{
    look();
    if (std::ranges::none_of(windows_, &Window::is_hidden))
        return {};
    cv::Mat seen(monitor.height, monitor.width, CV_8U, cv::Scalar(0));
    // From the lowest up, so that a higher window overwrites what it covers: a hidden one at x = 0
    // to 99 under another at 50 to 149 keeps 255 at 0 to 49. With the monitor's left at 1920, an
    // area at 2000 is painted at 80.
    for (const Window& window : windows_)
        for (const cv::Rect& area : window.areas)
            cv::rectangle(seen, area - cv::Point(monitor.left, monitor.top),
                          cv::Scalar(window.is_hidden ? 255 : 0), cv::FILLED);
    return seen;
}

bool X11HiddenWindows::cover(const Point& place)
{
    look();
    const Window* window = topmost_at({place.x, place.y});
    return window && window->is_hidden;
}

const X11HiddenWindows::Window* X11HiddenWindows::topmost_at(const cv::Point& place) const
{
    // The result points into windows_, so it holds only until look() fills the list again.
    for (const Window& window : std::views::reverse(windows_))
        for (const cv::Rect& area : window.areas)
            if (area.contains(place))
                return &window;
    return nullptr;
}

void X11HiddenWindows::look()
{
    // The answer comes after the events of everything that has happened until now.
    connection_.answer(xcb_get_input_focus_reply, xcb_get_input_focus(connection_));
    // Which event it was doesn't matter. The queue is emptied, or the rest would force another
    // reading next time.
    while (connection_.next_event())
        is_known_ = false;
    if (std::exchange(is_known_, true))
        return;
    windows_.clear();
    for (const xcb_window_t window : windows_inside(connection_, connection_.root()))
        try {
            windows_.push_back(read(window));
        } catch (const RuntimeError&) { // it was closed at this moment
        }
}

// Others hide what is below them where they take clicks, so that a veil over the whole desktop hides nothing.
X11HiddenWindows::Window X11HiddenWindows::read(xcb_window_t window)
{
    auto state =
        connection_.answer(xcb_get_window_attributes_reply, xcb_get_window_attributes(connection_, window));
    // Such a window shows nothing. Without areas it can't be the topmost at a place, nor paint
    // over a hidden one.
    if (state->map_state != XCB_MAP_STATE_VIEWABLE || state->_class == XCB_WINDOW_CLASS_INPUT_ONLY)
        return {};
    Window result{include(window), {}};
    auto place = connection_.answer(xcb_get_geometry_reply, xcb_get_geometry(connection_, window));
    // X gives the outer corner of the border, while shapes count from inside it: x = 100 with a
    // border of 2 makes 102.
    const cv::Point corner(place->x + place->border_width, place->y + place->border_width);
    if (!connection_.has(xcb_shape_id)) {
        result.areas = {{corner.x, corner.y, place->width, place->height}};
        return result;
    }
    auto shape = connection_.answer(
        xcb_shape_get_rectangles_reply,
        xcb_shape_get_rectangles(connection_, window,
                                 result.is_hidden ? XCB_SHAPE_SK_BOUNDING : XCB_SHAPE_SK_INPUT));
    const xcb_rectangle_t* areas = xcb_shape_get_rectangles_rectangles(shape.get());
    for (int i = 0; i < xcb_shape_get_rectangles_rectangles_length(shape.get()); ++i)
        result.areas.push_back(cv::Rect(areas[i].x, areas[i].y, areas[i].width, areas[i].height) + corner);
    return result;
}

bool X11HiddenWindows::holds_marked(xcb_window_t window, int levels)
{
    // With 2 levels this asks the window, its children and their children, since the mark may sit
    // below the frames.
    return is_marked(window) ||
           (levels > 0 && std::ranges::any_of(windows_inside(connection_, window), [&](xcb_window_t child) {
                return holds_marked(child, levels - 1);
            }));
}

void X11HiddenWindows::leave_focus()
{
    // Right after a window closes the focus can rest on the root; asked too early, have_focus()
    // would say no although a hidden window is about to get it.
    if (window_with_focus(connection_) == connection_.root())
        tarvik_sleep(TIME_TO_PASS_ON);
    if (!have_focus())
        return;
    const xcb_window_t other = topmost_of_others();
    if (!other)
        return point_elsewhere();
    // A mere request, which the window manager may carry out late or not at all, so the focus is
    // polled afterwards.
    activate(connection_, other);
    for (double end = monotonic_time() + TIME_TO_ACTIVATE; have_focus(); tarvik_sleep(PAUSE))
        if (monotonic_time() > end) // nobody activates it
            return point_elsewhere();
}

// Without a window manager, and where nothing else can have the focus, the keys go where the pointer is.
void X11HiddenWindows::point_elsewhere()
{
    constexpr int STEPS = 16;
    connection_.check(xcb_set_input_focus_checked(connection_, XCB_INPUT_FOCUS_POINTER_ROOT,
                                                  XCB_INPUT_FOCUS_POINTER_ROOT, XCB_CURRENT_TIME));
    if (!have_focus())
        return;
    look();
    const xcb_screen_t& screen = connection_.screen();
    const Window* best = nullptr;
    std::optional<cv::Point> target;
    for (int i = 0; i < STEPS * STEPS; ++i) {
        // The middle of each cell of a 16 by 16 grid: a width of 1920 gives x = 60, 180 and so on
        // up to 1860.
        const cv::Point place((2 * (i % STEPS) + 1) * screen.width_in_pixels / (2 * STEPS),
                              (2 * (i / STEPS) + 1) * screen.height_in_pixels / (2 * STEPS));
        const Window* window = topmost_at(place);
        // Addresses within windows_ rise with the stacking, so comparing them finds the higher
        // window. target is asked too, since best is also null when the bare desktop was chosen.
        if ((window && window->is_hidden) || (target && window <= best)) // the higher one stands behind
            continue;
        best = window;
        target = place;
    }
    if (!target)
        throw RuntimeError(
            "The window of the editor or terminal that started the robot covers the whole screen, "
            "so no other program can get the keys. Make it smaller.");
    connection_.check(xcb_warp_pointer_checked(connection_, XCB_NONE, connection_.root(), 0, 0, 0, 0,
                                               static_cast<std::int16_t>(target->x),
                                               static_cast<std::int16_t>(target->y)));
}

bool X11HiddenWindows::have_focus()
{
    try {
        // The focus may be on a child deep inside, so this climbs towards the root, while
        // holds_marked() goes down.
        for (xcb_window_t window = window_with_focus(connection_);
             window != XCB_NONE && window != connection_.root();
             window = connection_.answer(xcb_query_tree_reply, xcb_query_tree(connection_, window))->parent)
            if (is_marked(window))
                return true;
    } catch (const RuntimeError&) { // the window was closed at this moment
    }
    return false;
}

xcb_window_t X11HiddenWindows::topmost_of_others()
{
    // These are the programs' own windows without frames, so is_marked() is enough. Where no
    // window manager keeps this list, nothing is found.
    const auto windows = property(connection_.root(), connection_.atom("_NET_CLIENT_LIST_STACKING"));
    for (const xcb_window_t window : std::views::reverse(windows))
        try {
            if (!is_marked(window) && takes_keys(window))
                return window;
        } catch (const RuntimeError&) { // it was closed at this moment
        }
    return XCB_NONE;
}

// No panel, and nothing that would have to be opened first or stands on another desktop.
bool X11HiddenWindows::takes_keys(xcb_window_t window)
{
    const auto read = [&](std::string_view name) { return property(window, connection_.atom(name)); };
    const auto has = [&](const std::vector<std::uint32_t>& atoms, std::string_view name) {
        return std::ranges::count(atoms, connection_.atom(name)) > 0;
    };
    const auto kinds = read("_NET_WM_WINDOW_TYPE"), desktop = read("_NET_WM_DESKTOP");
    // ~0 stands for all desktops. A window that names no desktop counts as here, and one without a
    // type as normal.
    const bool is_here = desktop.empty() || desktop[0] == ~0u ||
                         desktop == property(connection_.root(), connection_.atom("_NET_CURRENT_DESKTOP"));
    return is_here && !has(read("_NET_WM_STATE"), "_NET_WM_STATE_HIDDEN") &&
           (kinds.empty() || has(kinds, "_NET_WM_WINDOW_TYPE_NORMAL") ||
            has(kinds, "_NET_WM_WINDOW_TYPE_DIALOG"));
}

}
