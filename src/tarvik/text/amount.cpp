#include "tarvik/text/amount.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"
#include "tarvik/text/characters.h"

#include <algorithm>
#include <array>
#include <unicode/uchar.h>

namespace tarvik {

namespace {

constexpr const char* SEPARATORS = ".,";
constexpr char32_t MINUS = U'\u2212', DASH = U'\u2013';

std::string without_separators(std::string text)
{
    std::erase_if(text, [](char c) { return c == '.' || c == ','; });
    return text;
}

// The digits of all scripts as ASCII digits and each minus as a hyphen, without white space. A dash is a
// minus when it touches the number.
std::string plain(std::string_view text)
{
    const std::u32string characters = to_code_points(text);
    auto digit_at = [&](std::size_t i) {
        return i < characters.size() ? u_charDigitValue(static_cast<UChar32>(characters[i])) : -1;
    };
    std::string result;
    for (std::size_t i = 0; i < characters.size(); ++i)
        if (digit_at(i) >= 0)
            result += static_cast<char>('0' + digit_at(i));
        else if (characters[i] == MINUS || (characters[i] == DASH && digit_at(i + 1) >= 0))
            result += '-';
        else if (!is_white_space(characters[i]))
            append_utf8(result, characters[i]);
    return result;
}

// Of "1.000,-" what follows the last digit.
bool has_no_cents(std::string_view rest)
{
    return (rest.starts_with('.') || rest.starts_with(',')) &&
           std::ranges::any_of(std::array{"-", "\u2013", "\u2014"},
                               [&](std::string_view dash) { return rest.substr(1).starts_with(dash); });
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
    const std::string all = plain(amount);
    const auto end = all.find_last_of("0123456789") + 1;
    if (end == 0)
        return {};
    std::string text = all.substr(0, end);
    text.erase(0, text.find_first_of("0123456789-"));
    if (std::string_view(SEPARATORS).find(all[0]) != std::string_view::npos)
        text.insert(0, 1, all[0]);
    if (has_no_cents(std::string_view(all).substr(end)))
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
