#include "tarvik/device/desktop/x11_windows.h"

#include "tarvik/base/errors.h"
#include "tarvik/device/desktop/x11_focus.h"

#include <algorithm>
#include <array>
#include <ranges>

namespace tarvik {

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

X11Windows::X11Windows(X11Connection& connection, X11HiddenWindows* hidden) : connection_(connection)
{
    add_menus();
    menus_ = windows_.size();
    add_managed(hidden);
}

// And lists, calendars and proposals. Toolkits that draw them into the window itself tell nothing of them.
// Some give them no type, or that of any window: what holds the pointer then is one of them.
void X11Windows::add_menus()
{
    const auto windows = windows_inside(connection_, connection_.root());
    std::optional<bool> is_grabbed;
    for (const xcb_window_t id : std::views::reverse(windows))
        try {
            if (!is_shown_aside(id))
                continue;
            const bool is_known = is(id, "_NET_WM_WINDOW_TYPE",
                                     {"_NET_WM_WINDOW_TYPE_COMBO", "_NET_WM_WINDOW_TYPE_DROPDOWN_MENU",
                                      "_NET_WM_WINDOW_TYPE_MENU", "_NET_WM_WINDOW_TYPE_POPUP_MENU"});
            if (!is_known && !may_be_menu(id))
                continue;
            if (!is_known && !is_grabbed)
                is_grabbed = is_pointer_grabbed();
            if (!is_known && !*is_grabbed)
                continue;
            Window menu = read(id);
            menu.depth = static_cast<int>(windows_.size());
            windows_.push_back(menu);
            have_menu_ |= is_known;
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
            window.is_usual = is_dialog || is_window;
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

bool X11Windows::is_shown_aside(xcb_window_t id) const
{
    return connection_.answer(xcb_get_window_attributes_reply, xcb_get_window_attributes(connection_, id))
        ->override_redirect;
}

// Some programs keep a tiny window somewhere for their messages.
bool X11Windows::may_be_menu(xcb_window_t id) const
{
    constexpr int LEAST = 10; // pixels
    const auto state =
        connection_.answer(xcb_get_window_attributes_reply, xcb_get_window_attributes(connection_, id));
    const auto size = connection_.answer(xcb_get_geometry_reply, xcb_get_geometry(connection_, id));
    return state->map_state == XCB_MAP_STATE_VIEWABLE && state->_class == XCB_WINDOW_CLASS_INPUT_OUTPUT &&
           size->width >= LEAST && size->height >= LEAST &&
           (numbers_of(connection_, id, connection_.atom("_NET_WM_WINDOW_TYPE")).empty() ||
            is(id, "_NET_WM_WINDOW_TYPE", {"_NET_WM_WINDOW_TYPE_NORMAL"}));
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

bool X11Windows::is_menu(const Window* window) const
{
    return window && static_cast<std::size_t>(window - windows_.data()) < menus_;
}

// The server gives the number of a closed window to one of the next program.
std::uint64_t X11Windows::window_at(const Point& place) const
{
    const Window* window = topmost_at(place);
    const xcb_window_t id =
        window ? window->id // without a window manager nothing tells them
               : connection_
                     .answer(xcb_translate_coordinates_reply,
                             xcb_translate_coordinates(connection_, connection_.root(), connection_.root(),
                                                       static_cast<std::int16_t>(place.x),
                                                       static_cast<std::int16_t>(place.y)))
                     ->child;
    return id ? std::uint64_t{process_of(connection_, id).value_or(0)} << 32 | id : 0;
}

std::vector<Standing> X11Windows::standing_of(const std::vector<Point>& places) const
{
    std::vector<Standing> all;
    for (const Point& place : places) {
        const Window* window = topmost_at(place);
        if (window && place.y < window->title_end)
            all.push_back({.title_depth = window->depth, .takes_click = false});
        else
            all.push_back({.depth = window ? window->depth : Standing::REST,
                           .is_in_corner = window && is_in_corner(*window, place),
                           .is_in_menu = is_menu(window)});
    }
    return all;
}

bool X11Windows::is_in_corner(const Window& window, const Point& place) const
{
    constexpr int MOST_OF_FRAME = 8, SIZE = 50; // pixels
    const Area& area = window.place;
    return window.is_usual && window.title_end - area.y_min <= MOST_OF_FRAME && place.y < area.y_min + SIZE &&
           (place.x < area.x_min + SIZE || place.x >= area.x_max - SIZE);
}

std::vector<xcb_window_t> X11Windows::with_owners(const Window& window) const
{
    std::vector<xcb_window_t> ids{window.id};
    for (const Window* owner = find(window.parent); owner && std::ranges::count(ids, owner->id) == 0;
         owner = find(owner->parent))
        ids.push_back(owner->id);
    return ids;
}

// The server gives each of its clients a range of numbers.
bool X11Windows::are_of_one_program(const Window& one, const Window& other) const
{
    return ((one.id ^ other.id) & ~xcb_get_setup(connection_)->resource_id_mask) == 0;
}

// A modal dialog takes the clicks from the windows that it belongs to, and from the older ones that belong to
// these. One that belongs to none that is shown, as when its program named none, takes them from all older
// windows of the program.
std::optional<std::string> X11Windows::dialog_before(const Point& place) const
{
    const Window* below = topmost_at(place);
    if (!below || place.y < below->title_end || is_menu(below))
        return {};
    const std::vector<xcb_window_t> owners_below = with_owners(*below);
    const auto by_age = numbers_of(connection_, connection_.root(), connection_.atom("_NET_CLIENT_LIST"));
    for (const Window& dialog : windows_) {
        if (!dialog.takes_all_clicks || std::ranges::count(owners_below, dialog.id) > 0)
            continue;
        const std::vector<xcb_window_t> owners = with_owners(dialog);
        const bool is_owner = std::ranges::count(owners, below->id) > 0;
        const bool is_older = std::ranges::find(by_age, below->id) < std::ranges::find(by_age, dialog.id);
        const bool is_related = owners.size() == 1 || owners.back() == owners_below.back();
        if (is_owner || (is_older && is_related && are_of_one_program(dialog, *below)))
            return title_of(connection_, dialog.id);
    }
    return {};
}

std::vector<xcb_window_t> X11Windows::windows_after(const Point& place) const
{
    const Window* below = topmost_at(place);
    std::vector<xcb_window_t> later;
    if (!below || is_menu(below))
        return later;
    const auto by_age = numbers_of(connection_, connection_.root(), connection_.atom("_NET_CLIENT_LIST"));
    for (auto id = std::ranges::find(by_age, below->id); id != by_age.end(); ++id)
        if (const Window* window = find(*id);
            window && window != below && are_of_one_program(*window, *below))
            later.push_back(*id);
    return later;
}

// Some programs are only asked to take the focus. Those don't do so with a window that takes no clicks.
xcb_window_t X11Windows::focused_before(const Point& place) const
{
    constexpr std::uint32_t TELLS_OF_INPUT = 1;
    const Window* below = topmost_at(place);
    const auto active = numbers_of(connection_, connection_.root(), connection_.atom("_NET_ACTIVE_WINDOW"));
    if (!below || place.y < below->title_end || is_menu(below) || active.empty())
        return XCB_NONE;
    const Window* dialog = find(active.front());
    if (!dialog || dialog == below || std::ranges::count(with_owners(*dialog), below->id) == 0 ||
        !are_of_one_program(*dialog, *below))
        return XCB_NONE;
    const auto hints = numbers_of(connection_, below->id, XCB_ATOM_WM_HINTS);
    const bool is_only_asked = hints.size() > 1 && (hints[0] & TELLS_OF_INPUT) && hints[1] == 0 &&
                               is(below->id, "WM_PROTOCOLS", {"WM_TAKE_FOCUS"});
    return is_only_asked ? dialog->id : XCB_NONE;
}

bool X11Windows::bring_to_front(const Point& place) const
{
    const Window* window = topmost_at(place);
    const auto active = numbers_of(connection_, connection_.root(), connection_.atom("_NET_ACTIVE_WINDOW"));
    if (!window || !window->is_usual || active.empty() || active.front() == window->id ||
        dialog_before(place))
        return false;
    activate(connection_, window->id);
    return true;
}

std::vector<Area> X11Windows::tooltips() const
{
    std::vector<Area> places;
    for (const xcb_window_t id : windows_inside(connection_, connection_.root()))
        try {
            if (is_shown_aside(id) && is(id, "_NET_WM_WINDOW_TYPE",
                                         {"_NET_WM_WINDOW_TYPE_TOOLTIP", "_NET_WM_WINDOW_TYPE_NOTIFICATION"}))
                places.push_back(read(id).place);
        } catch (const RuntimeError&) { // it was closed at this moment
        }
    return places;
}

// Another program can't have the pointer as long as a menu or list holds it.
bool X11Windows::is_pointer_grabbed() const
{
    const auto answer =
        connection_.answer(xcb_grab_pointer_reply,
                           xcb_grab_pointer(connection_, true, connection_.root(), 0, XCB_GRAB_MODE_ASYNC,
                                            XCB_GRAB_MODE_ASYNC, XCB_NONE, XCB_NONE, XCB_CURRENT_TIME));
    if (answer->status != XCB_GRAB_STATUS_SUCCESS)
        return answer->status == XCB_GRAB_STATUS_ALREADY_GRABBED;
    connection_.check(xcb_ungrab_pointer_checked(connection_, XCB_CURRENT_TIME));
    return false;
}

// Menus and lists that would take a click at the place as the wish to close them, as that on a menu's name
// also is: the pointer alone opens it while another one is open. Lists of proposals may hold no pointer.
std::size_t X11Windows::menus_before(const Point& place) const
{
    return menus_ == 0 || is_menu(topmost_at(place)) || !is_pointer_grabbed() ? 0 : menus_;
}

std::size_t X11Windows::menus_at(const Point& place) const
{
    const Window* window = topmost_at(place);
    return is_menu(window) && !is(window->id, "_NET_WM_WINDOW_TYPE", {"_NET_WM_WINDOW_TYPE_COMBO"}) ? menus_
                                                                                                    : 0;
}

}
