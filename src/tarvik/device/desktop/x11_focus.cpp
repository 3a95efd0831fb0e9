#include "tarvik/device/desktop/x11_focus.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <filesystem>
#include <fmt/format.h>
#include <ranges>
#include <set>
#include <sys/stat.h>
#include <xcb/res.h>

namespace tarvik {

namespace {

// Others have "terminal" in their name, or end with "term".
constexpr std::string_view TERMINALS[] = {"alacritty", "guake", "kgx",    "kitty",  "konsole",
                                          "ptyxis",    "rxvt",  "sakura", "st",     "terminator",
                                          "tilda",     "tilix", "urxvt",  "yakuake"};

// Programs for Windows get the clipboard from a process that they share.
bool are_both_wine(std::uint32_t first, std::uint32_t second)
{
    auto program = [](std::uint32_t process) {
        std::error_code ignored;
        return std::filesystem::read_symlink(fmt::format("/proc/{}/exe", process), ignored)
            .filename()
            .string();
    };
    return program(first).starts_with("wine") && program(second).starts_with("wine");
}

using Processes = std::set<std::uint32_t>;

void add_with_starters(std::uint32_t process, Processes& all)
{
    while (process > 1 && all.insert(process).second)
        process = static_cast<std::uint32_t>(std::stoul(process_fields(process).at(1)));
}

// The numbers of the terminals that a program has open.
std::set<dev_t> open_terminals(std::uint32_t process)
{
    std::set<dev_t> terminals;
    std::error_code refused;
    for (const auto& file :
         std::filesystem::directory_iterator(fmt::format("/proc/{}/fd", process), refused)) {
        struct stat status
        {
        };
        if (read_symlink(file, refused).string().starts_with("/dev/pts/") &&
            stat(file.path().c_str(), &status) == 0)
            terminals.insert(status.st_rdev);
    }
    return terminals;
}

// It, and all that led to its start. The server of a multiplexer such as tmux is nobody's child, but it has
// the terminals open in which people look at it.
Processes starters_of(std::uint32_t process)
{
    Processes starters;
    add_with_starters(process, starters);
    std::set<dev_t> terminals;
    for (const std::uint32_t starter : starters)
        terminals.merge(open_terminals(starter));
    for (const auto& entry : std::filesystem::directory_iterator("/proc"))
        try {
            const auto other = static_cast<std::uint32_t>(std::stoul(entry.path().filename().string()));
            if (terminals.contains(std::stoul(process_fields(other).at(4))))
                add_with_starters(other, starters);
        } catch (const std::exception&) { // it is no process, or has ended
        }
    return starters;
}

// As its program calls it, such as "XTerm"; of the window itself or the nearest around it.
std::string class_of(X11Connection& connection, xcb_window_t window)
{
    constexpr std::uint32_t LONGEST = 64; // in units of four bytes
    while (window != XCB_NONE && window != connection.root()) {
        auto names = connection.answer(
            xcb_get_property_reply,
            xcb_get_property(connection, false, window, XCB_ATOM_WM_CLASS, XCB_ATOM_STRING, 0, LONGEST));
        if (int size = xcb_get_property_value_length(names.get()); size > 0) {
            std::string both(static_cast<const char*>(xcb_get_property_value(names.get())),
                             static_cast<std::size_t>(size));
            return std::string(both.substr(std::min(both.find('\0'), both.size() - 1) + 1).c_str());
        }
        window = connection.answer(xcb_query_tree_reply, xcb_query_tree(connection, window))->parent;
    }
    return "";
}

// Where no window has the focus, window managers give it to a tiny one of their own, mostly outside the
// screen.
bool can_be_seen(X11Connection& connection, xcb_window_t window)
{
    constexpr int SMALLEST = 10; // pixels each way
    auto place = connection.answer(xcb_get_geometry_reply, xcb_get_geometry(connection, window));
    auto seen = [](int start, int length, int screen) {
        return std::min(start + length, screen) - std::max(start, 0) >= SMALLEST;
    };
    const xcb_screen_t& screen = connection.screen();
    return seen(place->x, place->width, screen.width_in_pixels) &&
           seen(place->y, place->height, screen.height_in_pixels);
}

// With what the window manager puts around it.
xcb_window_t outermost(X11Connection& connection, xcb_window_t window)
{
    while (true) {
        const xcb_window_t around =
            connection.answer(xcb_query_tree_reply, xcb_query_tree(connection, window))->parent;
        if (around == XCB_NONE || around == connection.root())
            return window;
        window = around;
    }
}

bool is_keyboard_taken(X11Connection& connection)
{
    auto answer = connection.answer(xcb_grab_keyboard_reply,
                                    xcb_grab_keyboard(connection, false, connection.root(), XCB_CURRENT_TIME,
                                                      XCB_GRAB_MODE_ASYNC, XCB_GRAB_MODE_ASYNC));
    if (answer->status == XCB_GRAB_STATUS_SUCCESS)
        connection.check(xcb_ungrab_keyboard_checked(connection, XCB_CURRENT_TIME));
    return answer->status == XCB_GRAB_STATUS_ALREADY_GRABBED;
}

bool is_terminal(X11Connection& connection, xcb_window_t window)
{
    const std::string name = ascii_lower(class_of(connection, window));
    return name.ends_with("term") || name.find("terminal") != name.npos ||
           std::ranges::find(TERMINALS, name) != std::end(TERMINALS);
}

bool is_terminal_of(X11Connection& connection, xcb_window_t window, const Processes& starters)
{
    try {
        const auto process = process_of(connection, window);
        return process && starters.contains(*process) && is_terminal(connection, window) &&
               connection
                       .answer(xcb_get_window_attributes_reply, xcb_get_window_attributes(connection, window))
                       ->map_state == XCB_MAP_STATE_VIEWABLE;
    } catch (const std::exception&) { // the window was closed, or a process has ended at this moment
        return false;
    }
}

}

std::optional<std::uint32_t> process_of(X11Connection& connection, xcb_window_t window)
{
    if (!connection.has(xcb_res_id))
        return std::nullopt;
    const xcb_res_client_id_spec_t wanted{window, XCB_RES_CLIENT_ID_MASK_LOCAL_CLIENT_PID};
    auto answer =
        connection.answer(xcb_res_query_client_ids_reply, xcb_res_query_client_ids(connection, 1, &wanted));
    auto ids = xcb_res_query_client_ids_ids_iterator(answer.get());
    if (ids.rem == 0 || xcb_res_client_id_value_value_length(ids.data) == 0)
        return std::nullopt;
    return *xcb_res_client_id_value_value(ids.data);
}

xcb_window_t window_with_focus(X11Connection& connection)
{
    xcb_window_t focus = connection.answer(xcb_get_input_focus_reply, xcb_get_input_focus(connection))->focus;
    if (focus > XCB_INPUT_FOCUS_POINTER_ROOT)
        return focus;
    // Without a window manager the keys go where the pointer is.
    return connection.answer(xcb_query_pointer_reply, xcb_query_pointer(connection, connection.root()))
        ->child;
}

void activate(X11Connection& connection, xcb_window_t window)
{
    constexpr std::uint32_t ASKED_BY_USER = 2;
    xcb_client_message_event_t request{};
    request.response_type = XCB_CLIENT_MESSAGE;
    request.format = 32;
    request.window = window;
    request.type = connection.atom("_NET_ACTIVE_WINDOW");
    request.data.data32[0] = ASKED_BY_USER;
    connection.check(
        xcb_send_event_checked(connection, false, connection.root(),
                               XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY | XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT,
                               reinterpret_cast<const char*>(&request)));
}

xcb_window_t whole_window_with_focus(X11Connection& connection)
{
    try {
        const xcb_window_t focus = window_with_focus(connection);
        return focus == XCB_NONE || focus == connection.root() ? XCB_NONE : outermost(connection, focus);
    } catch (const RuntimeError&) { // the window was closed at this moment
        return XCB_NONE;
    }
}

bool has_any_focus(X11Connection& connection)
{
    try {
        xcb_window_t focus =
            connection.answer(xcb_get_input_focus_reply, xcb_get_input_focus(connection))->focus;
        // The keys go where the pointer is.
        if (focus == XCB_INPUT_FOCUS_POINTER_ROOT || focus == connection.root())
            focus =
                connection.answer(xcb_query_pointer_reply, xcb_query_pointer(connection, connection.root()))
                    ->child;
        if (focus != XCB_NONE && can_be_seen(connection, outermost(connection, focus)))
            return true;
    } catch (const RuntimeError&) { // the window was closed at this moment
    }
    return is_keyboard_taken(connection);
}

bool has_focus(X11Connection& connection, xcb_window_t window)
{
    const xcb_window_t focus = window_with_focus(connection);
    // A program may ask for the clipboard over another connection than that of its windows.
    const auto process = process_of(connection, focus), other = process_of(connection, window);
    if (process && other)
        return process == other || are_both_wine(*process, *other);
    return ((focus ^ window) & ~xcb_get_setup(connection)->resource_id_mask) == 0;
}

bool is_terminal_in_focus(X11Connection& connection)
{
    try {
        return is_terminal(connection, window_with_focus(connection));
    } catch (const RuntimeError&) { // the window was closed at this moment
        return false;
    }
}

// As in programs made with Tk or Motif.
bool is_slash_for_all(X11Connection& connection)
{
    try {
        const auto process = process_of(connection, window_with_focus(connection));
        const std::string files = process ? read_file(fmt::format("/proc/{}/maps", *process)) : "";
        return files.find("/libtk") != files.npos || files.find("/libXm.so") != files.npos;
    } catch (const std::exception&) { // the window was closed, or its program belongs to somebody else
        return false;
    }
}

// Some have all their windows in one process. The command was typed into the one used last.
xcb_window_t terminal_of(X11Connection& connection, std::uint32_t process)
{
    auto windows = numbers_of(connection, connection.root(), connection.atom("_NET_CLIENT_LIST_STACKING"));
    if (windows.empty()) // no window manager tells them
        windows = windows_inside(connection, connection.root());
    const Processes starters = starters_of(process);
    for (const xcb_window_t window : std::views::reverse(windows))
        if (is_terminal_of(connection, window, starters))
            return window;
    return XCB_NONE;
}

std::vector<xcb_window_t> windows_inside(X11Connection& connection, xcb_window_t window)
{
    auto tree = connection.answer(xcb_query_tree_reply, xcb_query_tree(connection, window));
    const xcb_window_t* first = xcb_query_tree_children(tree.get());
    return {first, first + xcb_query_tree_children_length(tree.get())};
}

std::vector<std::uint32_t> numbers_of(X11Connection& connection, xcb_window_t window, xcb_atom_t name)
{
    constexpr std::uint32_t MOST = 4096;
    auto answer =
        connection.answer(xcb_get_property_reply, xcb_get_property(connection, false, window, name,
                                                                   XCB_GET_PROPERTY_TYPE_ANY, 0, MOST));
    if (answer->format != 32)
        return {};
    const auto* numbers = static_cast<const std::uint32_t*>(xcb_get_property_value(answer.get()));
    return {numbers, numbers + answer->value_len};
}

std::vector<std::string> process_fields(std::uint32_t process)
{
    const std::string text = read_file(fmt::format("/proc/{}/stat", process));
    return split(text.substr(text.rfind(')') + 2), " "); // the second one, a name, may hold blanks
}

}
