/*
 * Plays mouse and keyboard input through the XTEST extension, with play() as the one way out for
 * all events. Keys are looked up in a Keymap read afresh for each search, because the user can
 * switch the layout at any time. A symbol that no suitable key gives is put on an unused key,
 * which lent_keys_ remembers until the destructor clears it. What is pressed by name or button is
 * kept in held_keys_ and held_buttons_, so that it can be released at the end.
 */
#include "tarvik/device/desktop/x11_input.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/sleep.h"
#include "tarvik/base/text.h"
#include "tarvik/device/desktop/key_symbols.h"

#include <algorithm>
#include <fmt/format.h>
#include <optional>
#include <xcb/xtest.h>

namespace tarvik {

namespace {

constexpr double TIME_TO_LEARN = 0.05; // seconds in which programs take note of a changed keyboard
constexpr xcb_keysym_t FIRST_FUNCTION_KEY = 0xFF00;
constexpr std::string_view SHIFT = "shiftleft", CAPS_LOCK = "capslock";

// What the keys mean at this moment.
class Keymap
{
public:
    explicit Keymap(X11Connection& connection) : first_(xcb_get_setup(connection)->min_keycode)
    {
        // Both ends count: key codes 8 to 255 make 248, which still fits into the byte of the
        // request.
        auto count = static_cast<std::uint8_t>(xcb_get_setup(connection)->max_keycode - first_ + 1);
        auto pointer = xcb_query_pointer(connection, connection.root());
        keys_ = connection.answer(xcb_get_keyboard_mapping_reply,
                                  xcb_get_keyboard_mapping(connection, first_, count));
        auto state = connection.answer(xcb_query_pointer_reply, pointer)->mask;
        // Bits 13 and 14 of the state hold the number of the active layout, from 0: a state of
        // 0x2010 gives 1.
        layout_ = state >> 13 & 3;
        has_caps_lock_ = state & XCB_MOD_MASK_LOCK;
    }

    // The key that gives the symbol without another key, or with Shift. What signs lie on a third or fourth
    // layout is not told here.
    std::optional<xcb_keycode_t> find(xcb_keysym_t symbol, bool with_shift = false) const
    {
        // The symbols read here cover two layouts, so on a later one a sign can't be told. Symbols
        // from 0xFF00 up, such as Return or the arrows, are looked up even then.
        if ((layout_ > 1 && symbol < FIRST_FUNCTION_KEY) || (with_shift && keys_->keysyms_per_keycode < 2))
            return std::nullopt;
        int own = layout_ == 1 && keys_->keysyms_per_keycode > 2 ? 2 : 0;
        return find_key([&](const xcb_keysym_t* symbols) {
            // Columns 0 and 1 are the first layout without and with Shift, 2 and 3 the second. A
            // key with nothing in column 2, as Return often has, means the same as on the first
            // layout.
            return (symbols[own] ? symbols[own + with_shift] : symbols[with_shift]) == symbol;
        });
    }
    std::optional<xcb_keycode_t> find_unused() const
    {
        return find_key([&](const xcb_keysym_t* symbols) {
            return std::all_of(symbols, symbols + keys_->keysyms_per_keycode, std::logical_not());
        });
    }

    bool has_caps_lock() const { return has_caps_lock_; }
    bool has(xcb_keycode_t key, xcb_keysym_t symbol) const
    {
        // One row for each key: with first_ = 8 and 4 symbols a key, key 100 begins at (100 - 8) *
        // 4 = 368.
        return xcb_get_keyboard_mapping_keysyms(keys_.get())[(key - first_) * keys_->keysyms_per_keycode] ==
               symbol;
    }

private:
    std::optional<xcb_keycode_t> find_key(const auto& fits) const
    {
        const xcb_keysym_t* symbols = xcb_get_keyboard_mapping_keysyms(keys_.get());
        int keys = xcb_get_keyboard_mapping_keysyms_length(keys_.get()) / keys_->keysyms_per_keycode;
        for (int key = 0; key < keys; ++key)
            if (fits(symbols + key * keys_->keysyms_per_keycode))
                return static_cast<xcb_keycode_t>(first_ + key);
        return std::nullopt;
    }

    const xcb_keycode_t first_;
    XMessage<xcb_get_keyboard_mapping_reply_t> keys_;
    int layout_;
    bool has_caps_lock_;
};

std::optional<xcb_keycode_t> find_key(X11Connection& connection, const std::vector<xcb_keysym_t>& symbols)
{
    Keymap keymap(connection);
    // The order of the symbols decides, not that of the keys: a later symbol is tried only when no
    // key gives the earlier ones.
    for (xcb_keysym_t symbol : symbols)
        if (auto key = keymap.find(symbol))
            return key;
    return std::nullopt;
}

}

X11Input::~X11Input()
{
    try {
        // The loops end because releasing takes the entry out before it plays the event.
        while (!held_buttons_.empty())
            release_button(*held_buttons_.begin());
        while (!held_keys_.empty())
            release_key(held_keys_.begin()->first);
        if (!lent_keys_.empty())
            tarvik_sleep(TIME_TO_LEARN); // what the last keys meant
        // Keys that another layout has taken back must not be cleared below.
        forget_lost_keys();
        for (const LentKey& lent : lent_keys_)
            set_symbol({lent.key, XCB_NO_SYMBOL});
    } catch (const Error&) {
        // The desktop is gone.
    }
}

Point X11Input::pointer()
{
    auto pointer =
        connection_.answer(xcb_query_pointer_reply, xcb_query_pointer(connection_, connection_.root()));
    return {pointer->root_x, pointer->root_y};
}

void X11Input::move_pointer(const Point& position)
{
    play(XCB_MOTION_NOTIFY, 0, position);
}

void X11Input::press_button(std::uint8_t button)
{
    // Noted before it is played, so that the destructor also releases a button whose press failed
    // halfway.
    held_buttons_.insert(button);
    play(XCB_BUTTON_PRESS, button);
}

void X11Input::release_button(std::uint8_t button)
{
    held_buttons_.erase(button);
    play(XCB_BUTTON_RELEASE, button);
}

void X11Input::press_key(std::string_view name)
{
    auto symbols = key_symbols(name);
    if (symbols.empty())
        throw ValueError(fmt::format("There is no key '{}'.", name));
    auto key = find_key(connection_, symbols);
    if (!key)
        key = lend_key(symbols[0]);
    held_keys_.insert_or_assign(std::string(name), *key);
    play(XCB_KEY_PRESS, *key);
}

void X11Input::release_key(std::string_view name)
{
    std::optional<xcb_keycode_t> key;
    if (auto held = held_keys_.find(name); held != held_keys_.end()) {
        key = held->second; // the layout may have changed since it was pressed
        // The destructor passes a name that lies in this very entry, so name must not be used
        // after this line.
        held_keys_.erase(held);
    } else {
        key = find_key(connection_, key_symbols(name));
    }
    if (key)
        play(XCB_KEY_RELEASE, *key);
}

void X11Input::type(std::string_view text, double pause)
{
    // Caps Lock would change the case of the letters, so it is switched off while typing and on
    // again at the end.
    const bool has_caps_lock = Keymap(connection_).has_caps_lock();
    auto switch_caps_lock = [&] {
        press_key(CAPS_LOCK);
        release_key(CAPS_LOCK);
    };
    if (has_caps_lock)
        switch_caps_lock();
    for (char32_t sign : to_code_points(text))
        if (auto symbols = key_symbols(to_utf8({&sign, 1})); !symbols.empty()) {
            strike(symbols[0]);
            tarvik_sleep(pause);
        }
    if (has_caps_lock)
        switch_caps_lock();
}

void X11Input::strike(xcb_keysym_t symbol)
{
    Keymap keymap(connection_);
    // First a key that gives the symbol alone, then one with Shift, and a lent key last: "A" is
    // usually found as Shift with the key of "a". A lent key needs no Shift.
    auto key = keymap.find(symbol);
    auto shifted = key ? std::nullopt : keymap.find(symbol, true);
    if (!key)
        key = shifted ? *shifted : lend_key(symbol);
    // Pressed by name and not through play(), so that Shift is noted as held and let go even if
    // the strike fails.
    if (shifted)
        press_key(SHIFT);
    play(XCB_KEY_PRESS, *key);
    play(XCB_KEY_RELEASE, *key);
    if (shifted)
        release_key(SHIFT);
}

void X11Input::play(std::uint8_t event, std::uint8_t button_or_key, const Point& position)
{
    if (!connection_.has(xcb_test_id))
        throw RuntimeError(
            "This desktop takes no input from programs: its X server lacks the extension XTEST.");
    // For a motion, 0 in place of the button means that the position is absolute; buttons and keys
    // ignore the position.
    connection_.check(xcb_test_fake_input_checked(connection_, event, button_or_key, XCB_CURRENT_TIME,
                                                  connection_.root(), static_cast<std::int16_t>(position.x),
                                                  static_cast<std::int16_t>(position.y), 0));
}

// A sign that needs Shift or another layout gets a key of its own, so that it can be a part of any shortcut.
xcb_keycode_t X11Input::lend_key(xcb_keysym_t symbol)
{
    forget_lost_keys();
    auto key = Keymap(connection_).find_unused();
    // With no unused key left, the one lent longest ago gets the new symbol and moves to the end
    // of the queue.
    if (!key && !lent_keys_.empty()) {
        key = lent_keys_.front().key;
        lent_keys_.pop_front();
    }
    if (!key)
        throw RuntimeError("The keyboard layout lacks a sign, and has no free key for it.");
    lent_keys_.push_back({*key, symbol});
    set_symbol(lent_keys_.back());
    // A program that still has the old meanings would read the coming key press wrongly.
    tarvik_sleep(TIME_TO_LEARN);
    return *key;
}

void X11Input::set_symbol(const LentKey& key)
{
    const xcb_keysym_t symbols[]{key.symbol, key.symbol}; // a letter alone would stand for both of its cases
    connection_.check(xcb_change_keyboard_mapping_checked(connection_, 1, key.key, 2, symbols));
}

void X11Input::forget_lost_keys()
{
    Keymap keymap(connection_);
    // A key counts as lost when its first symbol is no longer the one it was lent for.
    std::erase_if(lent_keys_, [&](const LentKey& lent) { return !keymap.has(lent.key, lent.symbol); });
}

}
