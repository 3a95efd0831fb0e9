#pragma once

#include "tarvik/device/desktop/x11_connection.h"

#include <optional>

namespace tarvik {

xcb_window_t window_with_focus(X11Connection& connection);

// Nothing for programs of other machines.
std::optional<std::uint32_t> process_of(X11Connection& connection, xcb_window_t window);

// Whether the keys go to the program that this window belongs to.
bool has_focus(X11Connection& connection, xcb_window_t window);

// Whether they go to a terminal, where Ctrl+V doesn't paste but is a sign.
bool is_terminal_in_focus(X11Connection& connection);

}
