/*
 * Finds the key, and whether shift is held, that writes a character on a US keyboard. Two parallel
 * strings map each shifted sign to the plain one on its key.
 */
#include "tarvik/device/rdp/key_stroke.h"

#include "tarvik/device/keyboard.h"

#include <string_view>

namespace tarvik {

namespace {

// On the same key, without and with shift.
constexpr std::string_view PLAIN = "`1234567890-=[]\\;',./abcdefghijklmnopqrstuvwxyz \t";
// Must stay in step with PLAIN, index by index. Space and tab close PLAIN because they have no
// partner here.
constexpr std::string_view SHIFTED = "~!@#$%^&*()_+{}|:\"<>?ABCDEFGHIJKLMNOPQRSTUVWXYZ";

int code_of(BaseKey key)
{
    static const RDPKeyboard keyboard;
    return keyboard[key];
}

}

std::optional<KeyStroke> key_stroke(char32_t character)
{
    if (character == U'\n' || character == U'\r')
        return KeyStroke{code_of(BaseKey::ENTER)};
    // Must precede the cast, which would cut U+0141 down to 0x41 and type "A".
    if (character > 0x7F)
        return std::nullopt;
    auto sign = static_cast<char>(character);
    // "!" is at index 1, where PLAIN has "1", so the result is that key with shift.
    std::size_t shifted = SHIFTED.find(sign);
    bool is_shifted = shifted != std::string_view::npos;
    if (!is_shifted && PLAIN.find(sign) == std::string_view::npos)
        return std::nullopt;
    std::string value(1, is_shifted ? PLAIN[shifted] : sign);
    return KeyStroke{code_of(enum_from<BaseKey>(Value(value))), is_shifted};
}

}
