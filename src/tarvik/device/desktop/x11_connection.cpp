/*
 * Connects to the X server and limits how long an answer may take. Requests are sent through xcb,
 * and answer_to polls for their replies until one comes, the connection breaks or the time is up.
 * check, atom and name_of rest on it, while next_event never waits. Failures end in fail, which
 * takes a missing error message as a sign that the connection is lost.
 */
#include "tarvik/device/desktop/x11_connection.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/sleep.h"
#include "tarvik/ipc/file_descriptor.h"

#include <fmt/format.h>
#include <future>
#include <thread>
#include <xcb/xcbext.h>

namespace tarvik {

namespace {

// Seconds.
constexpr int TIME_TO_ANSWER = 20;
// The longest sleep before xcb is polled again.
constexpr double SLICE = 1;

std::string display_name()
{
    const char* name = std::getenv("DISPLAY");
    return name ? name : "";
}

[[noreturn]] void hangs()
{
    throw TimeoutError(fmt::format("The X server of the desktop '{}' has not answered for {} seconds.",
                                   display_name(), TIME_TO_ANSWER));
}

// A server that hangs takes connections and then says nothing. The thread is left to itself.
xcb_connection_t* connect(int& screen)
{
    using Connection = std::pair<xcb_connection_t*, int>;
    // Shared with the thread, which may still set the value long after this function has given up.
    auto connected = std::make_shared<std::promise<Connection>>();
    std::thread([connected] {
        int screen = 0;
        xcb_connection_t* connection = xcb_connect(nullptr, &screen);
        connected->set_value({connection, screen});
    }).detach();
    // Unlike one from std::async, this future does not block when destroyed, so hangs can throw at
    // once.
    auto result = connected->get_future();
    if (result.wait_for(std::chrono::seconds(TIME_TO_ANSWER)) != std::future_status::ready)
        hangs();
    auto [connection, preferred] = result.get();
    screen = preferred;
    return connection;
}

}

X11Connection::X11Connection()
{
    if (display_name().empty())
        throw ConnectionError(
            "There is no desktop: the environment variable DISPLAY is not set. Start the robot "
            "in a desktop session, or with xvfb-run.");
    int number = 0;
    connection_.reset(connect(number));
    // xcb_connect returns an object even when it fails, so only its error state tells.
    if (!is_alive())
        throw ConnectionError(
            fmt::format("The desktop '{}', which the environment variable DISPLAY names, cannot be "
                        "reached: no X server runs there, or it refuses this user.",
                        display_name()));
    auto screens = xcb_setup_roots_iterator(xcb_get_setup(*this));
    // DISPLAY ":0.1" gives number 1 and thus one step. The screen found lies in memory of the
    // connection and lives as long as it.
    while (number-- > 0)
        xcb_screen_next(&screens);
    screen_ = screens.data;
}

// The functions of the library would wait for ever.
void* X11Connection::answer_to(unsigned request)
{
    void* answer = nullptr;
    xcb_generic_error_t* error = nullptr;
    xcb_flush(*this);
    const int connection = xcb_get_file_descriptor(*this);
    const double end = monotonic_time() + TIME_TO_ANSWER;
    // Polling also ends when the connection breaks, with neither answer nor error, and fail then
    // gets null. Time runs out only after a slice in which nothing came.
    while (!xcb_poll_for_reply(*this, request, &answer, &error))
        if (!wait_readable({&connection, 1}, SLICE) && monotonic_time() > end)
            hangs();
    if (!answer)
        fail(XMessage<xcb_generic_error_t>(error));
    return answer;
}

void X11Connection::check(xcb_void_cookie_t request)
{
    // xcb_request_check alone could wait without limit. The server works in order, so once this
    // answer is here the outcome of the earlier request is known.
    answer(xcb_get_input_focus_reply, xcb_get_input_focus(*this)); // then the request before it is done, too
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
    // No event from a live connection just means an empty queue. Errors of unchecked requests also
    // arrive here, as events of type 0.
    if (!event && !is_alive())
        fail(nullptr);
    return event;
}

bool X11Connection::has(xcb_extension_t& extension) const
{
    // This reply belongs to the library's cache and must not be freed, hence no XMessage.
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
    // The name has no closing zero, so its length must be passed along.
    auto name = answer(xcb_get_atom_name_reply, xcb_get_atom_name(*this, atom));
    return {xcb_get_atom_name_name(name.get()), name->name_len};
}

}
