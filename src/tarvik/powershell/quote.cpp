#include "tarvik/powershell/quote.h"

#include "tarvik/base/text.h"
#include "tarvik/text/characters.h"

#include <algorithm>

namespace tarvik {

namespace {

constexpr std::u32string_view DOUBLE_QUOTES = U"\"\u201C\u201D\u201E"; // PowerShell takes each for the other
constexpr std::u32string_view PLAIN_SIGNS = U"\\:._-*?$";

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

std::string powershell_word(std::string_view value)
{
    bool is_word = !value.starts_with('-') && std::ranges::all_of(to_code_points(value), is_plain);
    return is_word ? std::string(value) : powershell_quoted(value);
}

}
