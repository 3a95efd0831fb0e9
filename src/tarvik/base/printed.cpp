/*
 * Writes text, bytes and numbers as Python's repr would. Text and bytes share one path: a quote is
 * chosen for the whole value, then each code point or byte is escaped on its own. What differs is
 * the test of what may stand unescaped.
 */
#include "tarvik/base/printed.h"

#include "tarvik/base/text.h"

#include <charconv>
#include <cmath>
#include <fmt/format.h>
#include <unicode/uchar.h>

namespace tarvik {

namespace {

bool is_printable(char32_t point)
{
    // The plain blank is a U_SPACE_SEPARATOR like the no-break space, so it has to be let through
    // before the switch.
    if (point == ' ')
        return true;
    switch (u_charType(static_cast<UChar32>(point))) {
    case U_CONTROL_CHAR:
    case U_FORMAT_CHAR:
    case U_SURROGATE:
    case U_PRIVATE_USE_CHAR:
    case U_UNASSIGNED:
    case U_LINE_SEPARATOR:
    case U_PARAGRAPH_SEPARATOR:
    case U_SPACE_SEPARATOR:
        return false;
    default:
        return true;
    }
}

// Double quotes only where they save escaping: it's is written "it's", while a text with both
// kinds gets single quotes and escapes those inside.
char quote_around(std::string_view text)
{
    return text.find('\'') != text.npos && text.find('"') == text.npos ? '"' : '\'';
}

void append_escaped(std::string& form, char32_t point, char quote, bool printable)
{
    if (point == static_cast<char32_t>(quote) || point == '\\')
        form.append({'\\', static_cast<char>(point)});
    else if (point == '\n')
        form += "\\n";
    else if (point == '\r')
        form += "\\r";
    else if (point == '\t')
        form += "\\t";
    else if (printable)
        append_utf8(form, point);
    else if (point < 0x100)
        form += fmt::format("\\x{:02x}", static_cast<std::uint32_t>(point));
    else if (point < 0x10000)
        form += fmt::format("\\u{:04x}", static_cast<std::uint32_t>(point));
    else
        form += fmt::format("\\U{:08x}", static_cast<std::uint32_t>(point));
}

}

std::string printed(std::string_view text)
{
    const char quote = quote_around(text);
    std::string form(1, quote);
    for (char32_t point : to_code_points(text))
        append_escaped(form, point, quote, is_printable(point));
    return form + quote;
}

std::string printed(std::span<const std::uint8_t> bytes)
{
    const char quote = quote_around({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    std::string form{'b', quote};
    for (std::uint8_t byte : bytes)
        append_escaped(form, byte, quote, byte >= 0x20 && byte < 0x7F);
    return form + quote;
}

std::string printed(double number)
{
    if (std::isnan(number))
        return "nan";
    if (std::isinf(number))
        return number < 0 ? "-inf" : "inf";
    char buffer[400];
    double size = std::abs(number);
    // 0.0001 stays as it is, 0.00001 becomes 1e-05; from 1e16 on the exponent is used as well.
    bool fixed = size == 0 || (size >= 1e-4 && size < 1e16);
    auto end = std::to_chars(buffer, buffer + sizeof buffer, number,
                             fixed ? std::chars_format::fixed : std::chars_format::scientific)
                   .ptr;
    std::string text(buffer, end);
    // The shortest form of 12 has no point, so .0 marks it as a floating-point number; 1e+16 shows
    // that already.
    return fixed && text.find('.') == text.npos ? text + ".0" : text;
}

std::string printed(bool flag)
{
    return flag ? "True" : "False";
}

std::string printed(std::int64_t number)
{
    return std::to_string(number);
}

}
