#include "tarvik/text/characters.h"

#include <cstdint>
#define ONIG_ESCAPE_UCHAR_COLLISION // ICU has a UChar too
#include <oniguruma.h>
#include <unicode/uchar.h>

namespace tarvik {

namespace {

bool is_any_of(char32_t c, std::uint32_t categories)
{
    return (U_MASK(u_charType(static_cast<UChar32>(c))) & categories) != 0;
}

}

bool is_white_space(char32_t c)
{
    if (c < 0x80)
        return c == ' ' || (c >= '\t' && c <= '\r') || (c >= 0x1C && c <= 0x1F);
    auto direction = u_charDirection(static_cast<UChar32>(c));
    return is_any_of(c, U_GC_ZS_MASK) || direction == U_WHITE_SPACE_NEUTRAL ||
           direction == U_BLOCK_SEPARATOR || direction == U_SEGMENT_SEPARATOR;
}

bool is_alphanumeric(char32_t c)
{
    return is_any_of(c, U_GC_L_MASK) ||
           u_getIntPropertyValue(static_cast<UChar32>(c), UCHAR_NUMERIC_TYPE) != U_NT_NONE;
}

bool is_upper_case(char32_t c)
{
    return u_isUUppercase(static_cast<UChar32>(c));
}

bool is_lower_case(char32_t c)
{
    return u_isULowercase(static_cast<UChar32>(c));
}

bool is_digit(char32_t c)
{
    return is_any_of(c, U_GC_ND_MASK);
}

// Asks the engine that runs the patterns, so that texts and patterns always agree.
bool is_special(char32_t c)
{
    return c == '_' ||
           !(ONIGENC_IS_CODE_WORD(ONIG_ENCODING_UTF8, c) || ONIGENC_IS_CODE_SPACE(ONIG_ENCODING_UTF8, c));
}

}
