#include "tarvik/powershell/quote.h"

#include "tarvik/base/text.h"
#include "tarvik/text/characters.h"

#include <algorithm>

namespace tarvik {

namespace {

constexpr std::u32string_view DOUBLE_QUOTES = U"\"\u201C\u201D\u201E"; // PowerShell takes each for the other
constexpr std::u32string_view PLAIN_SIGNS = U"\\:._-*?$";

constexpr std::u32string_view SINGLE_QUOTES = U"'\u2018\u2019\u201A\u201B";

bool is_control_character(char32_t c)
{
    return c < U' ' || c == U'\x7F';
}

bool is_plain(char32_t c)
{
    return is_alphanumeric(c) || PLAIN_SIGNS.find(c) != PLAIN_SIGNS.npos;
}

}

std::string powershell_quoted(std::string_view value)
{
    std::u32string text = to_code_points(value), quoted;
    for (std::size_t i = 0; i < text.size(); ++i) {
        bool runs_a_command = text[i] == '$' && i + 1 < text.size() && text[i + 1] == '(';
        if (text[i] == '`' || runs_a_command || DOUBLE_QUOTES.find(text[i]) != DOUBLE_QUOTES.npos)
            quoted += '`';
        quoted += text[i];
    }
    return "\"" + to_utf8(quoted) + "\"";
}

std::string powershell_literal(std::string_view value)
{
    std::u32string literal;
    for (char32_t c : to_code_points(value)) {
        if (c == U'\r' || c == U'\n') {
            literal += c == U'\r' ? U"`r" : U"`n";
            continue;
        }
        if (c == U'`' || c == U'$' || DOUBLE_QUOTES.find(c) != DOUBLE_QUOTES.npos)
            literal += U'`';
        literal += c;
    }
    return to_utf8(literal);
}

std::string powershell_literal_word(std::string_view value)
{
    std::u32string text = to_code_points(value), quoted;
    if (!text.empty() && text[0] != U'-' && value.find('$') == value.npos &&
        std::ranges::all_of(text, is_plain))
        return std::string(value);
    if (std::ranges::any_of(text, is_control_character))
        return "\"" + powershell_literal(value) + "\"";
    for (char32_t c : text)
        quoted.append(SINGLE_QUOTES.find(c) == SINGLE_QUOTES.npos ? 1 : 2, c);
    return "'" + to_utf8(quoted) + "'";
}

std::string windows_argument(std::string_view argument)
{
    std::string quoted = "\"";
    std::size_t backslashes = 0; // they are doubled before a quote only
    for (char c : argument) {
        if (c == '"')
            quoted.append(backslashes + 1, '\\');
        backslashes = c == '\\' ? backslashes + 1 : 0;
        quoted += c;
    }
    return quoted.append(backslashes, '\\') + "\"";
}

std::string powershell_word(std::string_view value)
{
    bool is_word = !value.starts_with('-') && std::ranges::all_of(to_code_points(value), is_plain);
    return is_word ? std::string(value) : powershell_quoted(value);
}

}
