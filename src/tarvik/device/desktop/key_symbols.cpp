/*
 * Translates a key's name into X11 key symbols: a table answers for the named keys, and another
 * name counts only if it is a single character, whose symbol is computed from its code point.
 */
#include "tarvik/device/desktop/key_symbols.h"

#include "tarvik/base/text.h"

#include <X11/keysym.h>
#include <map>

namespace tarvik {

namespace {

// X11 gives a Unicode character the symbol at this base plus its code point.
constexpr std::uint32_t UNICODE_SYMBOLS = 0x01000000;

// clang-format off
const std::map<std::string_view, std::vector<std::uint32_t>> NAMED_KEYS{
    {"escape", {XK_Escape}},
    {"f1", {XK_F1}}, {"f2", {XK_F2}}, {"f3", {XK_F3}}, {"f4", {XK_F4}}, {"f5", {XK_F5}}, {"f6", {XK_F6}},
    {"f7", {XK_F7}}, {"f8", {XK_F8}}, {"f9", {XK_F9}}, {"f10", {XK_F10}}, {"f11", {XK_F11}}, {"f12", {XK_F12}},
    {"backspace", {XK_BackSpace}}, {"tab", {XK_Tab}}, {"enter", {XK_Return}}, {"space", {XK_space}},
    {"capslock", {XK_Caps_Lock}}, {"numlock", {XK_Num_Lock}},
    {"shiftleft", {XK_Shift_L}}, {"shiftright", {XK_Shift_R}}, {"ctrlleft", {XK_Control_L}}, {"ctrlright", {XK_Control_R}},
    {"winleft", {XK_Super_L}}, {"winright", {XK_Super_R}}, {"altleft", {XK_Alt_L}}, {"altright", {XK_Alt_R, XK_ISO_Level3_Shift}},
    {"option", {XK_Menu}},
    {"insert", {XK_Insert}}, {"delete", {XK_Delete}}, {"home", {XK_Home}}, {"end", {XK_End}},
    {"pageup", {XK_Page_Up}}, {"pagedown", {XK_Page_Down}},
    {"left", {XK_Left}}, {"right", {XK_Right}}, {"up", {XK_Up}}, {"down", {XK_Down}},
    {"num0", {XK_KP_0}}, {"num1", {XK_KP_1}}, {"num2", {XK_KP_2}}, {"num3", {XK_KP_3}}, {"num4", {XK_KP_4}},
    {"num5", {XK_KP_5}}, {"num6", {XK_KP_6}}, {"num7", {XK_KP_7}}, {"num8", {XK_KP_8}}, {"num9", {XK_KP_9}},
    {"kp.", {XK_KP_Decimal}}, {"kp/", {XK_KP_Divide}}, {"kp*", {XK_KP_Multiply}}, {"kp-", {XK_KP_Subtract}}, {"kp+", {XK_KP_Add}},
};
// clang-format on

}

std::vector<std::uint32_t> key_symbols(std::string_view name)
{
    // A named key may have several candidates: "altright" also offers ISO_Level3_Shift, which many
    // layouts put on that key.
    if (auto named = NAMED_KEYS.find(name); named != NAMED_KEYS.end())
        return named->second;
    std::u32string sign = to_code_points(name);
    // An empty name, a longer one that the table lacks, and control characters such as a tab end
    // here.
    if (sign.size() != 1 || sign[0] < ' ')
        return {};
    // Latin-1 code points are symbols as they stand: "a" gives 0x61, but "€" (U+20AC) gives
    // 0x010020AC.
    return {sign[0] < 0x100 ? sign[0] : UNICODE_SYMBOLS + sign[0]};
}

}
