/*
 * Opens an X11 window on a connection of its own and serves it from a background thread. The
 * constructor creates, maps and focuses the window before that thread starts; the thread then
 * polls for events, passes button presses to the test's callback and sends client messages back to
 * the root window, which is how a ping gets its answer. The callback therefore runs on that
 * thread, not on the test's.
 */
#pragma once

#include "tarvik/device/desktop/x11_connection.h"

#include <atomic>
#include <chrono>
#include <functional>
#include <thread>

namespace tarvik {

// A window of 300 x 200 pixels at the desktop's upper left corner that tells window managers when it has
// dealt with its events, as those of GTK and Qt do. What a click does is up to the test.
class AnsweringWindow
{
public:
    using Clicked = std::function<void(AnsweringWindow& window)>;

    explicit AnsweringWindow(Clicked clicked) : clicked_(std::move(clicked))
    {
        // The values follow the order of their mask bits: background, override-redirect, event
        // mask. Override-redirect keeps a window manager from moving or framing the window, so it
        // stays at 0, 0.
        const std::uint32_t looks[]{connection_.screen().white_pixel, true, XCB_EVENT_MASK_BUTTON_PRESS};
        xcb_create_window(connection_, XCB_COPY_FROM_PARENT, window_, connection_.root(), 0, 0, 300, 200, 0,
                          XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT,
                          XCB_CW_BACK_PIXEL | XCB_CW_OVERRIDE_REDIRECT | XCB_CW_EVENT_MASK, looks);
        xcb_change_property(connection_, XCB_PROP_MODE_REPLACE, window_, protocols_, XCB_ATOM_ATOM, 32, 1,
                            &ping_);
        xcb_map_window(connection_, window_);
        xcb_set_input_focus(connection_, XCB_INPUT_FOCUS_POINTER_ROOT, window_, XCB_CURRENT_TIME);
        xcb_flush(connection_);
        thread_ = std::thread([this] { work(); });
    }
    ~AnsweringWindow()
    {
        // Has to come before the join, as the loop in work() runs until it sees this.
        ends_ = true;
        thread_.join();
    }

    static void sleep(double seconds) { std::this_thread::sleep_for(std::chrono::duration<double>(seconds)); }
    void draw(std::int16_t x)
    {
        const std::uint32_t pen = xcb_generate_id(connection_), black = connection_.screen().black_pixel;
        xcb_create_gc(connection_, pen, window_, XCB_GC_FOREGROUND, &black);
        const xcb_rectangle_t square{x, 100, 40, 40};
        xcb_poly_fill_rectangle(connection_, window_, pen, 1, &square);
        xcb_flush(connection_);
    }

private:
    void work()
    {
        while (!ends_) {
            // The mask 0x7f below drops the top bit, which marks events that a client has sent: a
            // client message arrives as 161 and counts as 33.
            auto event = connection_.next_event();
            if (!event)
                sleep(0.005);
            else if ((event->response_type & 0x7f) == XCB_BUTTON_PRESS)
                clicked_(*this);
            else if ((event->response_type & 0x7f) == XCB_CLIENT_MESSAGE)
                answer(*reinterpret_cast<xcb_client_message_event_t*>(event.get()));
        }
    }
    void answer(xcb_client_message_event_t question)
    {
        // A ping is answered with the same message, but with the root as its window.
        question.window = connection_.root();
        xcb_send_event(connection_, false, connection_.root(), XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY,
                       reinterpret_cast<const char*>(&question));
        xcb_flush(connection_);
    }

    const Clicked clicked_;
    // Stands before window_ and the atoms, whose initializers use it.
    X11Connection connection_;
    const xcb_window_t window_ = xcb_generate_id(connection_);
    const xcb_atom_t protocols_ = connection_.atom("WM_PROTOCOLS"), ping_ = connection_.atom("_NET_WM_PING");
    std::atomic<bool> ends_ = false;
    std::thread thread_;
};

}
