#include "tarvik/text/capital.h"

#include <unicode/locid.h>
#include <unicode/unistr.h>

namespace tarvik {

namespace {

std::string with_capital(icu::UnicodeString text)
{
    icu::UnicodeString first(text, 0, text.moveIndex32(0, 1));
    text.replace(0, first.length(), icu::UnicodeString(first).toTitle(nullptr, icu::Locale::getRoot()));
    std::string result;
    return text.toUTF8String(result);
}

}

std::string with_capital(std::string_view text)
{
    return with_capital(icu::UnicodeString::fromUTF8(text));
}

std::string capitalized(std::string_view text)
{
    return with_capital(icu::UnicodeString::fromUTF8(text).toLower(icu::Locale::getRoot()));
}

}
