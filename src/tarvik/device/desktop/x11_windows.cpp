#include "tarvik/device/desktop/x11_windows.h"

#include "tarvik/base/errors.h"

#include <algorithm>
#include <array>
#include <ranges>

namespace tarvik {

namespace {

std::string title_of(X11Connection& connection, xcb_window_t window)
{
    constexpr std::uint32_t LONGEST = 256; // in units of four bytes
    for (const xcb_atom_t name : {connection.atom("_NET_WM_NAME"), xcb_atom_t(XCB_ATOM_WM_NAME)}) {
        auto title = connection.answer(
            xcb_get_property_reply,
            xcb_get_property(connection, false, window, name, XCB_GET_PROPERTY_TYPE_ANY, 0, LONGEST));
        if (const int size = xcb_get_property_value_length(title.get()); size > 0)
            return {static_cast<const char*>(xcb_get_property_value(title.get())),
                    static_cast<std::size_t>(size)};
    }
    return "";
}

}

X11Windows::X11Windows(X11Connection& connection, X11HiddenWindows* hidden) : connection_(connection)
{
    add_menus();
    menus_ = windows_.size();
    add_managed(hidden);
}

// And lists. Toolkits that draw them into the window itself tell nothing of them.
void X11Windows::add_menus()
{
    const auto windows = windows_inside(connection_, connection_.root());
    for (const xcb_window_t id : std::views::reverse(windows))
        try {
            if (!connection_
                     .answer(xcb_get_window_attributes_reply, xcb_get_window_attributes(connection_, id))
                     ->override_redirect ||
                !is(id, "_NET_WM_WINDOW_TYPE",
                    {"_NET_WM_WINDOW_TYPE_COMBO", "_NET_WM_WINDOW_TYPE_DROPDOWN_MENU",
                     "_NET_WM_WINDOW_TYPE_POPUP_MENU"}))
                continue;
            Window menu = read(id);
            menu.depth = static_cast<int>(windows_.size());
            windows_.push_back(menu);
        } catch (const RuntimeError&) { // it was closed at this moment
        }
}

// Dialogs are in front only as long as no other program's window was put before them.
void X11Windows::add_managed(X11HiddenWindows* hidden)
{
    bool is_in_front = true;
    const auto ids =
        numbers_of(connection_, connection_.root(), connection_.atom("_NET_CLIENT_LIST_STACKING"));
    for (const xcb_window_t id : std::views::reverse(ids))
        try {
            if (hidden && hidden->include(id))
                continue;
            Window window = read(id);
            const bool has_type =
                !numbers_of(connection_, id, connection_.atom("_NET_WM_WINDOW_TYPE")).empty();
            const bool is_dialog = is(id, "_NET_WM_WINDOW_TYPE", {"_NET_WM_WINDOW_TYPE_DIALOG"});
            const bool is_window = !has_type || is(id, "_NET_WM_WINDOW_TYPE", {"_NET_WM_WINDOW_TYPE_NORMAL"});
            if (is_in_front && (is_dialog || (is_window && window.parent)))
                window.depth = static_cast<int>(windows_.size());
            else if (is_window)
                is_in_front = false;
            windows_.push_back(window);
        } catch (const RuntimeError&) { // it was closed at this moment
        }
}

X11Windows::Window X11Windows::read(xcb_window_t id) const
{
    const auto state =
        connection_.answer(xcb_get_window_attributes_reply, xcb_get_window_attributes(connection_, id));
    if (state->map_state != XCB_MAP_STATE_VIEWABLE)
        throw RuntimeError("The window is not shown");
    const auto size = connection_.answer(xcb_get_geometry_reply, xcb_get_geometry(connection_, id));
    const auto corner =
        connection_.answer(xcb_translate_coordinates_reply,
                           xcb_translate_coordinates(connection_, id, connection_.root(), 0, 0));
    // Left, right, above and below. Some programs draw their own frame with a shadow, which covers nothing.
    auto border = [&](std::string_view name) {
        auto widths = numbers_of(connection_, id, connection_.atom(name));
        widths.resize(4);
        return std::array{int(widths[0]), int(widths[1]), int(widths[2]), int(widths[3])};
    };
    const auto frame = border("_NET_FRAME_EXTENTS"), shadow = border("_GTK_FRAME_EXTENTS");
    const auto parent = numbers_of(connection_, id, XCB_ATOM_WM_TRANSIENT_FOR);
    const int left = corner->dst_x, top = corner->dst_y;
    return {.id = id,
            .parent = parent.empty() ? xcb_window_t(XCB_NONE) : parent.front(),
            .place = {left - frame[0] + shadow[0], top - frame[2] + shadow[2],
                      left + size->width + frame[1] - shadow[1], top + size->height + frame[3] - shadow[3]},
            .title_end = top,
            .takes_all_clicks = is(id, "_NET_WM_STATE", {"_NET_WM_STATE_MODAL"})};
}

bool X11Windows::is(xcb_window_t id, std::string_view property,
                    std::initializer_list<std::string_view> values) const
{
    const auto own = numbers_of(connection_, id, connection_.atom(property));
    return std::ranges::any_of(
        values, [&](std::string_view value) { return std::ranges::count(own, connection_.atom(value)) > 0; });
}

const X11Windows::Window* X11Windows::topmost_at(const Point& place) const
{
    auto found = std::ranges::find_if(windows_, [&](const Window& window) {
        const Area& area = window.place;
        return area.x_min <= place.x && place.x < area.x_max && area.y_min <= place.y && place.y < area.y_max;
    });
    return found == windows_.end() ? nullptr : &*found;
}

const X11Windows::Window* X11Windows::find(xcb_window_t id) const
{
    auto found = std::ranges::find(windows_, id, &Window::id);
    return found == windows_.end() ? nullptr : &*found;
}

std::vector<Standing> X11Windows::standing_of(const std::vector<Point>& places) const
{
    std::vector<Standing> all;
    for (const Point& place : places) {
        const Window* window = topmost_at(place);
        if (window && place.y < window->title_end)
            all.push_back({.takes_click = false});
        else
            all.push_back({.depth = window ? window->depth : Standing::REST});
    }
    return all;
}

std::optional<std::string> X11Windows::dialog_before(const Point& place) const
{
    const Window* below = topmost_at(place);
    if (!below || place.y < below->title_end)
        return {};
    for (const Window& dialog : windows_) {
        if (!dialog.takes_all_clicks || dialog.id == below->id)
            continue;
        std::size_t levels = 0; // a window may name itself
        for (const Window* owner = find(dialog.parent); owner && levels < windows_.size();
             owner = find(owner->parent), ++levels)
            if (owner->id == below->id)
                return title_of(connection_, dialog.id);
    }
    return {};
}

}
