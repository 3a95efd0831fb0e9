/*
 * Gives the keys the codes of three kinds of target from fixed tables. Text keyboards fall back to
 * a key's own text when the table has no entry, while the RDP keyboard logs its table and throws.
 * The base class keeps only a reference to its table, so each one is a function-local static that
 * outlives the keyboards using it.
 */
#include "tarvik/device/keyboard.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/printed.h"
#include "tarvik/logging/logger.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

using enum BaseKey;

// clang-format off
const TextKeyboard::KeyMap& desktop_keys()
{
    // Holds just the keys that need an entry; others, such as F5, get their own text from
    // `operator[]`. NUMPAD_ENTER shares "enter", so the target sees no difference between the two.
    static const TextKeyboard::KeyMap keys{
        {NUMPAD_1, "num1"}, {NUMPAD_2, "num2"}, {NUMPAD_3, "num3"}, {NUMPAD_4, "num4"}, {NUMPAD_5, "num5"},
        {NUMPAD_6, "num6"}, {NUMPAD_7, "num7"}, {NUMPAD_8, "num8"}, {NUMPAD_9, "num9"}, {NUMPAD_0, "num0"},
        {NUM_LOCK, "numlock"}, {MENU, "option"}, {BACKSPACE, "backspace"}, {NUMPAD_ENTER, "enter"},
        {SPACE, "space"}, {TAB, "tab"},
    };
    return keys;
}

const TextKeyboard::KeyMap& web_keys()
{
    // Left and right modifiers share a code here, as do both Enter keys. The codes are private-use
    // characters, which cannot be mistaken for typed text; in UTF-8 each takes three bytes, so a
    // code's `size()` is 3, not 1.
    static const TextKeyboard::KeyMap keys{
        {LEFT_CONTROL, "\uE009"}, {RIGHT_CONTROL, "\uE009"}, {LEFT_ALT, "\uE00A"}, {RIGHT_ALT, "\uE00A"},
        {LEFT_SHIFT, "\uE008"}, {RIGHT_SHIFT, "\uE008"}, {ENTER, "\uE007"}, {NUMPAD_ENTER, "\uE007"},
        {ESCAPE, "\uE00C"}, {BACKSPACE, "\uE003"}, {TAB, "\uE004"}, {SPACE, "\uE00D"},
        {PAGE_UP, "\uE00E"}, {PAGE_DOWN, "\uE00F"}, {END, "\uE010"}, {HOME, "\uE011"},
        {LEFT_ARROW, "\uE012"}, {UP_ARROW, "\uE013"}, {RIGHT_ARROW, "\uE014"}, {DOWN_ARROW, "\uE015"},
        {INSERT, "\uE016"}, {DELETE, "\uE017"}, {SEMICOLON, "\uE018"}, {EQUAL, "\uE019"},
        {NUMPAD_0, "\uE01A"}, {NUMPAD_1, "\uE01B"}, {NUMPAD_2, "\uE01C"}, {NUMPAD_3, "\uE01D"},
        {NUMPAD_4, "\uE01E"}, {NUMPAD_5, "\uE01F"}, {NUMPAD_6, "\uE020"}, {NUMPAD_7, "\uE021"},
        {NUMPAD_8, "\uE022"}, {NUMPAD_9, "\uE023"}, {NUMPAD_ASTERISK, "\uE024"}, {NUMPAD_PLUS, "\uE025"},
        {NUMPAD_MINUS, "\uE027"}, {NUMPAD_DECIMAL, "\uE028"}, {NUMPAD_DIVIDE, "\uE029"},
        {F1, "\uE031"}, {F2, "\uE032"}, {F3, "\uE033"}, {F4, "\uE034"}, {F5, "\uE035"}, {F6, "\uE036"},
        {F7, "\uE037"}, {F8, "\uE038"}, {F9, "\uE039"}, {F10, "\uE03A"}, {F11, "\uE03B"}, {F12, "\uE03C"},
    };
    return keys;
}

const RDPKeyboard::KeyMap& rdp_keys()
{
    // Must name every key that may be sent, as there is no fallback. Some pairs differ only by the
    // added 0x100: ENTER is 0x1C and NUMPAD_ENTER 0x11C, NUMPAD_7 is 0x47 and HOME 0x147.
    static const RDPKeyboard::KeyMap keys{
        {ESCAPE, 0x01}, {KEY_1, 0x02}, {KEY_2, 0x03}, {KEY_3, 0x04}, {KEY_4, 0x05}, {KEY_5, 0x06}, {KEY_6, 0x07},
        {KEY_7, 0x08}, {KEY_8, 0x09}, {KEY_9, 0x0A}, {KEY_0, 0x0B}, {MINUS, 0x0C}, {EQUAL, 0x0D}, {BACKSPACE, 0x0E},
        {TAB, 0x0F}, {KEY_Q, 0x10}, {KEY_W, 0x11}, {KEY_E, 0x12}, {KEY_R, 0x13}, {KEY_T, 0x14}, {KEY_Y, 0x15},
        {KEY_U, 0x16}, {KEY_I, 0x17}, {KEY_O, 0x18}, {KEY_P, 0x19}, {LEFT_SQUARE_BRACKET, 0x1A},
        {RIGHT_SQUARE_BRACKET, 0x1B}, {ENTER, 0x1C}, {LEFT_CONTROL, 0x1D}, {KEY_A, 0x1E}, {KEY_S, 0x1F},
        {KEY_D, 0x20}, {KEY_F, 0x21}, {KEY_G, 0x22}, {KEY_H, 0x23}, {KEY_J, 0x24}, {KEY_K, 0x25}, {KEY_L, 0x26},
        {SEMICOLON, 0x27}, {APOSTROPHE, 0x28}, {GRAVE, 0x29}, {LEFT_SHIFT, 0x2A}, {BACKSLASH, 0x2B}, {KEY_Z, 0x2C},
        {KEY_X, 0x2D}, {KEY_C, 0x2E}, {KEY_V, 0x2F}, {KEY_B, 0x30}, {KEY_N, 0x31}, {KEY_M, 0x32}, {COMMA, 0x33},
        {PERIOD, 0x34}, {SLASH, 0x35}, {RIGHT_SHIFT, 0x36}, {NUMPAD_ASTERISK, 0x37}, {LEFT_ALT, 0x38}, {SPACE, 0x39},
        {CAPS_LOCK, 0x3A}, {F1, 0x3B}, {F2, 0x3C}, {F3, 0x3D}, {F4, 0x3E}, {F5, 0x3F}, {F6, 0x40}, {F7, 0x41},
        {F8, 0x42}, {F9, 0x43}, {F10, 0x44}, {NUM_LOCK, 0x45}, {NUMPAD_7, 0x47}, {NUMPAD_8, 0x48}, {NUMPAD_9, 0x49},
        {NUMPAD_MINUS, 0x4A}, {NUMPAD_4, 0x4B}, {NUMPAD_5, 0x4C}, {NUMPAD_6, 0x4D}, {NUMPAD_PLUS, 0x4E},
        {NUMPAD_1, 0x4F}, {NUMPAD_2, 0x50}, {NUMPAD_3, 0x51}, {NUMPAD_0, 0x52}, {NUMPAD_DECIMAL, 0x53}, {F11, 0x57},
        {F12, 0x58}, {NUMPAD_ENTER, 0x11C}, {RIGHT_CONTROL, 0x11D}, {NUMPAD_DIVIDE, 0x135}, {RIGHT_ALT, 0x138},
        {HOME, 0x147}, {UP_ARROW, 0x148}, {PAGE_UP, 0x149}, {LEFT_ARROW, 0x14B}, {RIGHT_ARROW, 0x14D}, {END, 0x14F},
        {DOWN_ARROW, 0x150}, {PAGE_DOWN, 0x151}, {INSERT, 0x152}, {DELETE, 0x153}, {LEFT_WINDOW, 0x15B},
        {RIGHT_WINDOW, 0x15C}, {MENU, 0x15D},
    };
    return keys;
}
// clang-format on

std::string with_hash(const KeyChain& key)
{
    // Used for both the failed key and the dumped table, so that the two can be matched in the log
    // by their hashes.
    return fmt::format("{}({:X})", key.details(), std::hash<KeyChain>()(key));
}

}

template <class Code>
std::string BaseDeviceKeyboard<Code>::dump_info() const
{
    std::string text;
    // Keeps the order of the table and puts the line break before each entry but the first, so an
    // empty table gives an empty text.
    for (const auto& [key, code] : key_map_)
        text += fmt::format("{}{} -> {}", text.empty() ? "" : "\n", with_hash(key), printed(Value(code)));
    return text;
}

// The body of `dump_info` is in this source file, so a keyboard with another code type needs its
// own line here to link.
template class BaseDeviceKeyboard<std::string>;
template class BaseDeviceKeyboard<int>;

std::string TextKeyboard::operator[](const KeyChain& key) const
{
    // Checked before `key[0]` is read, which needs a key to be there.
    if (key.size() != 1)
        throw ValueError(key.text() + " contains too many or no keys");
    // On the desktop keyboard MENU gives "option" from the table, while KEY_A has no entry and
    // gives "a".
    const std::string* code = find(key[0]);
    return code ? *code : enum_text(key[0]);
}

DesktopKeyboard::DesktopKeyboard() : TextKeyboard(desktop_keys()) {}
WebKeyboard::WebKeyboard() : TextKeyboard(web_keys()) {}
RDPKeyboard::RDPKeyboard() : BaseDeviceKeyboard(rdp_keys()) {}

std::vector<BaseKey> WebKeyboard::supported_modifier_keys() const
{
    std::vector<BaseKey> keys;
    // Asks the table directly: `operator[]` would answer for a modifier without an entry too, with
    // its plain text. The order of MODIFIER_KEYS is kept.
    for (BaseKey key : MODIFIER_KEYS)
        if (find(key))
            keys.push_back(key);
    return keys;
}

int RDPKeyboard::operator[](const KeyChain& key) const
{
    // An empty chain or one of several keys takes the same way out as a key without a code.
    // LEFT_CONTROL with KEY_C fails here as one chain, but `translate` asks key by key and gets
    // 0x1D and 0x2E.
    if (const int* code = key.size() == 1 ? find(key[0]) : nullptr)
        return *code;
    Logger& logger = get_logger("keyboard.RDPKeyboard");
    logger.error(with_hash(key));
    logger.error("Current key mappings\n" + dump_info());
    throw ValueError(fmt::format("FreeRDP: Missing key mapping for '{}'", key.details()));
}

}
