#include "tarvik/device/desktop/x11_program.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/host.h"
#include "tarvik/base/sleep.h"
#include "tarvik/base/text.h"
#include "tarvik/device/desktop/x11_focus.h"

#include <algorithm>
#include <fmt/format.h>
#include <span>
#include <unistd.h>

namespace tarvik {

namespace {

constexpr int NEEDED_ANSWERS = 2;  // some answer the first one before they begin with the input
constexpr double MAX_SILENCE = 10; // seconds
constexpr double TIME_SLICE = 0.1; // seconds over which the use of the processor is measured
constexpr double MAX_WORK = 60;    // seconds; some programs never rest
constexpr double BUSY = 0.3;       // of one core
constexpr std::uint32_t MAX_PROTOCOLS = 32;

// Seconds of processor time until now.
double used_by(std::uint32_t process)
{
    try {
        const std::vector<std::string> fields = process_fields(process);
        return (std::stod(fields.at(11)) + std::stod(fields.at(12))) /
               static_cast<double>(sysconf(_SC_CLK_TCK));
    } catch (const std::exception&) { // it has ended, or runs elsewhere
        return 0;
    }
}

}

X11Program::X11Program()
    : protocols_(connection_.atom("WM_PROTOCOLS")), ping_(connection_.atom("_NET_WM_PING"))
{
    // The answers go to the root window, from GTK to those who look for the first kind of event, from Qt for
    // the second.
    const std::uint32_t events = XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY | XCB_EVENT_MASK_STRUCTURE_NOTIFY;
    xcb_change_window_attributes(connection_, connection_.root(), XCB_CW_EVENT_MASK, &events);
}

ProgramState X11Program::state(double input)
{
    take_answers();
    const xcb_window_t focused = window_with_focus(connection_);
    if (input != std::exchange(input_, input) || focused != focused_) // a new window may belong to the effect
        look_at(focused);
    if (works())
        return ProgramState::busy;
    if (!asked_)
        return ProgramState::unknown;
    if (answers_ >= NEEDED_ANSWERS)
        return ProgramState::idle;
    return waits_for_answer() ? ProgramState::busy : ProgramState::unknown;
}

// A few say that they answer, and never do. For each of them this is found out once.
bool X11Program::waits_for_answer()
{
    const bool is_late = monotonic_time() - asked_since_ >= MAX_SILENCE;
    if (is_late && answering_.contains(asked_))
        host().report_trouble("The program in front does not answer.");
    else if (is_late)
        silent_.insert(asked_);
    return !silent_.contains(asked_);
}

void X11Program::look_at(xcb_window_t window)
{
    focused_ = window;
    asked_ = process_ = 0;
    answers_ = 0;
    is_working_ = false;
    asked_since_ = measured_ = monotonic_time();
    if (!window)
        return;
    try {
        process_ = process_of(connection_, window).value_or(0);
        used_ = used_by(process_);
        asked_ = find_asked_window(window);
    } catch (const RuntimeError&) { // it was closed at this moment
        return;
    }
    if (asked_)
        ask();
}

void X11Program::ask()
{
    xcb_client_message_event_t event{};
    event.response_type = XCB_CLIENT_MESSAGE;
    event.format = 32;
    event.window = asked_;
    event.type = protocols_;
    event.data.data32[0] = ping_;
    event.data.data32[1] = ++question_;
    event.data.data32[2] = asked_;
    xcb_send_event(connection_, false, asked_, XCB_EVENT_MASK_NO_EVENT,
                   reinterpret_cast<const char*>(&event));
    xcb_flush(connection_);
}

void X11Program::take_answers()
{
    while (auto event = connection_.next_event()) {
        auto* message = reinterpret_cast<xcb_client_message_event_t*>(event.get());
        if ((event->response_type & 0x7f) != XCB_CLIENT_MESSAGE || message->type != protocols_ ||
            message->data.data32[0] != ping_ || message->data.data32[1] != question_ || !asked_)
            continue;
        answering_.insert(asked_);
        silent_.erase(asked_);
        host().report_trouble({});
        if (++answers_ < NEEDED_ANSWERS)
            ask();
    }
}

bool X11Program::works()
{
    const double now = monotonic_time(), used = used_by(process_);
    if (now - measured_ >= TIME_SLICE) {
        is_working_ = used - used_ > BUSY * (now - measured_);
        measured_ = now;
        used_ = used;
    }
    return is_working_ && now - input_ < MAX_WORK;
}

xcb_window_t X11Program::find_asked_window(xcb_window_t window)
{
    while (window && window != connection_.root()) {
        auto protocols = connection_.answer(
            xcb_get_property_reply,
            xcb_get_property(connection_, false, window, protocols_, XCB_ATOM_ATOM, 0, MAX_PROTOCOLS));
        const std::span known(static_cast<const xcb_atom_t*>(xcb_get_property_value(protocols.get())),
                              protocols->value_len);
        if (std::ranges::count(known, ping_) > 0)
            return window;
        window = connection_.answer(xcb_query_tree_reply, xcb_query_tree(connection_, window))->parent;
    }
    return 0;
}

}
