#pragma once

#include "tarvik/device/desktop/x11_connection.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace tarvik {

xcb_window_t window_with_focus(X11Connection& connection);
xcb_window_t whole_window_with_focus(X11Connection& connection); // with all around it; nothing when it closes

// Asks the window manager to bring it to the front.
void activate(X11Connection& connection, xcb_window_t window);

// Whether the keys go to any program: its window has the focus, or it has taken the whole keyboard, as menus
// do.
bool has_any_focus(X11Connection& connection);

// Nothing for programs of other machines.
std::optional<std::uint32_t> process_of(X11Connection& connection, xcb_window_t window);

// Whether the keys go to the program that this window belongs to.
bool has_focus(X11Connection& connection, xcb_window_t window);

// Whether they go to a terminal, where Ctrl+V doesn't paste but is a sign.
bool is_terminal_in_focus(X11Connection& connection);
bool is_slash_for_all(X11Connection& connection); // with Ctrl, to mark all that stands in the focus

// The terminal in which the program was started, also behind a multiplexer, if it is on this screen.
xcb_window_t terminal_of(X11Connection& connection, std::uint32_t process);

// The lowest first.
std::vector<xcb_window_t> windows_inside(X11Connection& connection, xcb_window_t window);

// What a property of a window holds; nothing where it has none.
std::vector<std::uint32_t> numbers_of(X11Connection& connection, xcb_window_t window, xcb_atom_t name);

// The third and all later fields of /proc/.../stat; fails when the process has ended.
std::vector<std::string> process_fields(std::uint32_t process);

}
