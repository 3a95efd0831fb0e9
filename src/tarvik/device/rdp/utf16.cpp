/*
 * Converts between UTF-8 and UTF-16 through ICU, which puts U+FFFD for malformed UTF-8 instead of
 * failing.
 */
#include "tarvik/device/rdp/utf16.h"

#include <unicode/unistr.h>

namespace tarvik {

std::u16string to_utf16(std::string_view text)
{
    icu::UnicodeString converted =
        icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), static_cast<int32_t>(text.size())));
    // The length counts UTF-16 units, so an emoji has two.
    return {converted.getBuffer(), static_cast<std::size_t>(converted.length())};
}

std::string from_utf16(std::u16string_view text)
{
    std::string converted;
    icu::UnicodeString(text.data(), static_cast<int32_t>(text.size())).toUTF8String(converted);
    return converted;
}

}
