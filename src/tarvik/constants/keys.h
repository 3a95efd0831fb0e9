#pragma once

#include "tarvik/record/cumulative.h"

#include <array>

namespace tarvik {

// clang-format off
#define TARVIK_KEYS(X)                                                                                       \
    X(ESCAPE, "escape")                                                                                      \
    X(F1, "f1") X(F2, "f2") X(F3, "f3") X(F4, "f4") X(F5, "f5") X(F6, "f6")                                  \
    X(F7, "f7") X(F8, "f8") X(F9, "f9") X(F10, "f10") X(F11, "f11") X(F12, "f12")                            \
    X(GRAVE, "`")                                                                                            \
    X(KEY_1, "1") X(KEY_2, "2") X(KEY_3, "3") X(KEY_4, "4") X(KEY_5, "5")                                    \
    X(KEY_6, "6") X(KEY_7, "7") X(KEY_8, "8") X(KEY_9, "9") X(KEY_0, "0")                                    \
    X(MINUS, "-") X(EQUAL, "=")                                                                              \
    X(BACKSPACE, "\b") X(TAB, "\t")                                                                          \
    X(KEY_Q, "q") X(KEY_W, "w") X(KEY_E, "e") X(KEY_R, "r") X(KEY_T, "t")                                    \
    X(KEY_Y, "y") X(KEY_U, "u") X(KEY_I, "i") X(KEY_O, "o") X(KEY_P, "p")                                    \
    X(LEFT_SQUARE_BRACKET, "[") X(RIGHT_SQUARE_BRACKET, "]")                                                 \
    X(ENTER, "enter") X(CAPS_LOCK, "capslock")                                                               \
    X(KEY_A, "a") X(KEY_S, "s") X(KEY_D, "d") X(KEY_F, "f") X(KEY_G, "g")                                    \
    X(KEY_H, "h") X(KEY_J, "j") X(KEY_K, "k") X(KEY_L, "l")                                                  \
    X(SEMICOLON, ";") X(APOSTROPHE, "'")                                                                     \
    X(LEFT_SHIFT, "shiftleft")                                                                               \
    X(KEY_Z, "z") X(KEY_X, "x") X(KEY_C, "c") X(KEY_V, "v") X(KEY_B, "b") X(KEY_N, "n") X(KEY_M, "m")        \
    X(COMMA, ",") X(PERIOD, ".") X(SLASH, "/")                                                               \
    X(RIGHT_SHIFT, "shiftright")                                                                             \
    X(BACKSLASH, "\\")                                                                                       \
    X(LEFT_CONTROL, "ctrlleft") X(LEFT_WINDOW, "winleft") X(LEFT_ALT, "altleft")                             \
    X(SPACE, " ")                                                                                            \
    X(RIGHT_ALT, "altright") X(MENU, "menu") X(RIGHT_WINDOW, "winright") X(RIGHT_CONTROL, "ctrlright")       \
    X(INSERT, "insert") X(DELETE, "delete") X(HOME, "home") X(END, "end")                                    \
    X(PAGE_UP, "pageup") X(PAGE_DOWN, "pagedown")                                                            \
    X(LEFT_ARROW, "left") X(RIGHT_ARROW, "right") X(UP_ARROW, "up") X(DOWN_ARROW, "down")                    \
    X(NUM_LOCK, "numlock")                                                                                   \
    X(NUMPAD_0, "kp0") X(NUMPAD_1, "kp1") X(NUMPAD_2, "kp2") X(NUMPAD_3, "kp3") X(NUMPAD_4, "kp4")           \
    X(NUMPAD_5, "kp5") X(NUMPAD_6, "kp6") X(NUMPAD_7, "kp7") X(NUMPAD_8, "kp8") X(NUMPAD_9, "kp9")           \
    X(NUMPAD_DECIMAL, "kp.") X(NUMPAD_DIVIDE, "kp/") X(NUMPAD_ASTERISK, "kp*")                               \
    X(NUMPAD_MINUS, "kp-") X(NUMPAD_PLUS, "kp+") X(NUMPAD_ENTER, "kpenter")
// clang-format on

// The keys of a keyboard, whatever drives it. Each driver translates them into its own codes.
// clang-format off
enum class BaseKey
{
    TARVIK_KEYS(TARVIK_ENUMERATOR)
    DOUBLE_HYPHEN = EQUAL,
};
// clang-format on

TARVIK_ONE_TABLE inline const EnumType& enum_type(BaseKey)
{
    static const EnumType type{
        "BaseKey", {TARVIK_KEYS(TARVIK_ENUM_MEMBER)}, false, {{"DOUBLE_HYPHEN", "EQUAL"}}};
    return type;
}

// Keys that are pressed together, in this order. Converts from a single key.
using KeyChain = CumulativeEnum<BaseKey>;

inline KeyChain operator+(BaseKey first, BaseKey next)
{
    return {first, next};
}

// The keys that can get stuck down.
inline constexpr std::array MODIFIER_KEYS{
    BaseKey::LEFT_SHIFT, BaseKey::RIGHT_SHIFT, BaseKey::LEFT_CONTROL, BaseKey::RIGHT_CONTROL,
    BaseKey::LEFT_ALT,   BaseKey::RIGHT_ALT,   BaseKey::LEFT_WINDOW,  BaseKey::RIGHT_WINDOW,
};

}
