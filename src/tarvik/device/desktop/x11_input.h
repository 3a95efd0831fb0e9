#pragma once

#include "tarvik/device/desktop/x11_connection.h"
#include "tarvik/geometry/area.h"

#include <deque>
#include <map>
#include <set>
#include <string>

namespace tarvik {

// Plays the mouse and the keyboard of the desktop. At its end it lets go of what it still holds down.
class X11Input
{
public:
    explicit X11Input(X11Connection& connection) : connection_(connection) {}
    ~X11Input();

    Point pointer();
    void move_pointer(const Point& position);
    void press_button(std::uint8_t button);
    void release_button(std::uint8_t button);
    void press_key(std::string_view name); // see key_symbols; throws ValueError
    void release_key(std::string_view name);
    bool is_holding_keys() const { return !held_keys_.empty(); }
    void type(std::string_view text, double pause); // without signs that no key has, such as line ends

private:
    struct LentKey // one that the keyboard itself does not use
    {
        xcb_keycode_t key;
        xcb_keysym_t symbol;
    };

    void strike(xcb_keysym_t symbol);
    void play(std::uint8_t event, std::uint8_t button_or_key, const Point& position = {});
    xcb_keycode_t lend_key(xcb_keysym_t symbol);
    void set_symbol(const LentKey& key);
    void forget_lost_keys(); // another layout takes them back

    X11Connection& connection_;
    std::set<std::uint8_t> held_buttons_;
    std::map<std::string, xcb_keycode_t, std::less<>> held_keys_;
    std::deque<LentKey> lent_keys_; // the oldest first
};

}
