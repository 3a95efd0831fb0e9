#pragma once

#include "tarvik/device/desktop/x11_connection.h"

#include <functional>
#include <optional>
#include <string>

namespace tarvik {

// The clipboard of an X11 desktop. Its text stays with the program that copied it, which hands it out to
// every other program that asks; so the owner has to `serve`.
class X11Clipboard
{
public:
    X11Clipboard();

    std::string text(); // empty when there is none; TimeoutError when its owner does not answer
    void set_text(std::string text, bool secret);
    // Until there is another text, the program with the focus gets an empty one.
    void withhold(bool withheld = true) { is_withheld_ = withheld; }
    bool holds_text() const { return is_owner_ && !text_.empty(); }
    int readings() const { return readings_; } // how often the program with the focus has taken a text

    void serve();
    int descriptor() const { return xcb_get_file_descriptor(connection_); } // can be read when there is work

private:
    using Event = XMessage<xcb_generic_event_t>;

    void handle(const xcb_generic_event_t& event);
    void hand_out(const xcb_selection_request_event_t& request);
    bool write_to(const xcb_selection_request_event_t& request);
    std::optional<std::string> ask_owner(xcb_atom_t form);
    Event wait_for(const std::function<bool(const xcb_generic_event_t& event)>& is_awaited);
    std::pair<xcb_atom_t, std::string> take_answer();
    xcb_window_t owner();

    X11Connection connection_;
    const xcb_window_t window_;
    const xcb_atom_t clipboard_, answer_, forms_, text_form_, text_mime_, parts_, secrecy_;

    std::string text_;
    bool is_secret_ = false;
    bool is_owner_ = false;
    bool is_withheld_ = false;
    int readings_ = 0;
};

}
