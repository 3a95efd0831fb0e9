#include "tarvik/text/amount.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"
#include "tarvik/text/characters.h"

#include <algorithm>
#include <unicode/uchar.h>

namespace tarvik {

namespace {

constexpr const char* SEPARATORS = ".,";

std::string without_separators(std::string text)
{
    std::erase_if(text, [](char c) { return c == '.' || c == ','; });
    return text;
}

// The digits of all scripts as ASCII digits, without white space.
std::string plain(std::string_view text)
{
    std::string result;
    for (char32_t character : to_code_points(text))
        if (int digit = u_charDigitValue(static_cast<UChar32>(character)); digit >= 0)
            result += static_cast<char>('0' + digit);
        else if (!is_white_space(character))
            append_utf8(result, character);
    return result;
}

bool is_number(std::string_view text)
{
    return !text.empty() && text.find_first_not_of("0123456789") == text.npos;
}

std::optional<Decimal> decimal(const std::string& whole, const std::string& fraction)
{
    std::string digits = whole;
    std::erase(digits, '-');
    if (!is_number(digits) && !is_number(fraction))
        return {};
    try {
        return Decimal(fraction.empty() ? whole : whole + "." + fraction);
    } catch (const ValueError&) {
        return {};
    }
}

std::optional<Decimal> read_amount(const std::string& amount)
{
    std::string text = plain(amount);
    if (text.find_first_of("0123456789") == text.npos)
        return {};
    text.erase(0, std::min(text.find_first_of("0123456789-"), text.size()));
    text.erase(text.find_last_of("0123456789") + 1);
    if (std::string_view(SEPARATORS).find(amount[0]) != std::string_view::npos)
        text.insert(0, 1, amount[0]);
    if (amount.find(".-") != amount.npos || amount.find(",-") != amount.npos) // no cents
        text = without_separators(text);

    auto separator = text.find_last_of(SEPARATORS);
    if (separator == text.npos)
        return decimal(text, "");
    std::string whole = separator == 0 ? "0" : without_separators(text.substr(0, separator));
    return decimal(whole, text.substr(separator + 1));
}

}

std::optional<Decimal> convert_to_decimal(const Value& amount)
{
    if (const Decimal* number = amount.get_if<Decimal>())
        return *number;
    if (amount.is(Value::Kind::integer))
        return Decimal(amount.as_integer());
    if (amount.is(Value::Kind::real))
        return Decimal::from_double(amount.as_number());
    return read_amount(amount.as_text());
}

}
