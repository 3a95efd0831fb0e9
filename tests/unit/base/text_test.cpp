/*
 * Checks how Base64 and UTF-8 text is read, both well-formed and broken.
 */
#include "tarvik/base/text.h"

#include "tarvik/base/errors.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

TEST(Base64, ReadsBothAlphabetsAndLinesOfMail)
{
    for (std::size_t size : {0, 1, 2, 3, 100}) {
        // Bytes of 0xFB give "+/v7" in one alphabet and "-_v7" in the other, so both differing
        // characters occur; the sizes cover each length of padding.
        std::vector<std::uint8_t> bytes(size, 0xFB);
        for (const std::string& text : {to_base64(bytes), to_url_safe_base64(bytes)}) {
            EXPECT_EQ(from_base64(text), bytes) << text;
            EXPECT_EQ(from_base64(text.substr(0, size) + "\r\n" + text.substr(size) + "\r\n"), bytes) << text;
        }
    }
    // Padding before the end, a space inside and letters beyond ASCII are refused.
    for (const char* text : {"QQ=Q", "QQ QQ", "Žlutá"})
        EXPECT_THROW(from_base64(text), ValueError) << text;
}

TEST(Utf8, KeepsWhatIsValidAndReplacesTheRest)
{
    EXPECT_EQ(valid_utf8("až€😀"), "až€😀");
    EXPECT_EQ(valid_utf8("a\xFFž\xE2\x82"), "a�ž��") << "a cut character is one mistake per byte";
    EXPECT_EQ(valid_utf8("\xC0\xAF"), "��") << "an overlong form could hide a slash";
    EXPECT_EQ(to_code_points("\xED\xA0\x80"), std::u32string(3, U'�')) << "half a surrogate pair";
}

}
}
