#include "tarvik/device/desktop/x11_connection.h"

#include "tarvik/base/errors.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

std::string display_name()
{
    const char* name = std::getenv("DISPLAY");
    return name ? name : "";
}

}

X11Connection::X11Connection()
{
    if (display_name().empty())
        throw ConnectionError(
            "There is no desktop: the environment variable DISPLAY is not set. Start the robot "
            "in a desktop session, or with xvfb-run.");
    int number = 0;
    connection_.reset(xcb_connect(nullptr, &number));
    if (!is_alive())
        throw ConnectionError(
            fmt::format("The desktop '{}', which the environment variable DISPLAY names, cannot be "
                        "reached: no X server runs there, or it refuses this user.",
                        display_name()));
    auto screens = xcb_setup_roots_iterator(xcb_get_setup(*this));
    while (number-- > 0)
        xcb_screen_next(&screens);
    screen_ = screens.data;
}

void X11Connection::check(xcb_void_cookie_t request)
{
    XMessage<xcb_generic_error_t> error(xcb_request_check(*this, request));
    if (error || !is_alive())
        fail(std::move(error));
}

void X11Connection::fail(XMessage<xcb_generic_error_t> error) const
{
    if (!error)
        throw ConnectionError(fmt::format("The connection to the desktop '{}' is lost.", display_name()));
    throw RuntimeError(fmt::format("The desktop '{}' refuses request {}.{} with error {}.", display_name(),
                                   error->major_code, error->minor_code, error->error_code));
}

XMessage<xcb_generic_event_t> X11Connection::next_event()
{
    XMessage<xcb_generic_event_t> event(xcb_poll_for_event(*this));
    if (!event && !is_alive())
        fail(nullptr);
    return event;
}

bool X11Connection::has(xcb_extension_t& extension) const
{
    const xcb_query_extension_reply_t* found = xcb_get_extension_data(*this, &extension);
    return found && found->present;
}

xcb_atom_t X11Connection::atom(std::string_view name)
{
    return answer(xcb_intern_atom_reply,
                  xcb_intern_atom(*this, false, static_cast<std::uint16_t>(name.size()), name.data()))
        ->atom;
}

std::string X11Connection::name_of(xcb_atom_t atom)
{
    auto name = answer(xcb_get_atom_name_reply, xcb_get_atom_name(*this, atom));
    return {xcb_get_atom_name_name(name.get()), name->name_len};
}

}
