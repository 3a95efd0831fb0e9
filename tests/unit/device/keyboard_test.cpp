/*
 * Checks how keys become the codes of three drivers: names for the desktop, names or special
 * characters for the web, and numbers for RDP. Subscripting a keyboard takes exactly one key and
 * throws otherwise, while translating takes a whole chain and keeps its order.
 */
#include "tarvik/device/keyboard.h"

#include "tarvik/base/errors.h"

#include <gmock/gmock.h>
#include <set>

namespace tarvik {
namespace {

using enum BaseKey;
using testing::ElementsAre;
using testing::EndsWith;

TEST(Keyboard, TranslatesKeysForEachDriver)
{
    DesktopKeyboard desktop;
    WebKeyboard web;
    RDPKeyboard rdp;
    struct
    {
        BaseKey key;
        std::string desktop, web;
        int rdp;
    } cases[] = {
        {KEY_A, "a", "a", 0x1E},
        {F5, "f5", "\uE035", 0x3F},
        {NUMPAD_5, "num5", "\uE01F", 0x4C},
        {NUMPAD_PLUS, "kp+", "\uE025", 0x4E},
        {LEFT_WINDOW, "winleft", "winleft", 0x15B},
        {DOUBLE_HYPHEN, "=", "\uE019", 0x0D},
        {MENU, "option", "menu", 0x15D},
    };
    for (const auto& [key, desktop_code, web_code, rdp_code] : cases) {
        EXPECT_EQ(desktop[key], desktop_code);
        EXPECT_EQ(web[key], web_code) << desktop_code;
        EXPECT_EQ(rdp[key], rdp_code) << desktop_code;
    }
    // The order is part of the result: the modifier comes before the letter it modifies.
    EXPECT_THAT(desktop.translate(LEFT_CONTROL + KEY_C), ElementsAre("ctrlleft", "c"));
    EXPECT_THAT(web.supported_modifier_keys(),
                ElementsAre(LEFT_SHIFT, RIGHT_SHIFT, LEFT_CONTROL, RIGHT_CONTROL, LEFT_ALT, RIGHT_ALT));
    EXPECT_EQ(rdp.supported_modifier_keys().size(), 8u);
}

TEST(Keyboard, HasOneScanCodeForEveryKey)
{
    RDPKeyboard rdp;
    std::set<int> codes;
    std::size_t count = enum_type(BaseKey{}).members.size();
    // A set drops duplicates, so it reaches the full count only if no two keys share a code. The
    // cast relies on the members of BaseKey being numbered from 0 without gaps.
    for (std::size_t position = 0; position < count; ++position)
        codes.insert(rdp[static_cast<BaseKey>(position)]);
    EXPECT_EQ(codes.size(), count);
}

TEST(Keyboard, RefusesSeveralKeysWhereOneIsExpected)
{
    // Gives the text of the refusal, or "accepted" if the key was taken. Only ValueError is
    // caught, so a refusal of an unrelated type fails the test.
    auto message = [](const auto& keyboard, const KeyChain& key) -> std::string {
        try {
            keyboard[key];
        } catch (const ValueError& error) {
            return error.what();
        }
        return "accepted";
    };
    EXPECT_EQ(message(DesktopKeyboard(), LEFT_ALT + F4), "BaseKey.LEFT_ALT.F4 contains too many or no keys");
    EXPECT_THAT(message(WebKeyboard(), KeyChain()), EndsWith(" contains too many or no keys"));
    // RDP reports a missing mapping rather than a wrong number of keys, and shows the chain both
    // by its key names and by their codes.
    EXPECT_THAT(message(RDPKeyboard(), LEFT_ALT + F4),
                EndsWith(": Missing key mapping for '<BaseKey.LEFT_ALT.F4: 'altleft'.'f4'>'"));
}

}
}
