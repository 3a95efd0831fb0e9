/*
 * Turns a piece of invoice text into a typed value: an amount, a date, a number, an account or a
 * currency. The readers do not depend on one another, and all they keep between calls is their
 * constant patterns or signs, built at the first call. Text of the wrong form gives an empty
 * optional, or an empty string for a currency.
 */
#include "local_cloud/invoice_values.h"

#include "tarvik/base/text.h"
#include "tarvik/text/amount.h"
#include "tarvik/text/date_text.h"
#include "tarvik/text/regex.h"

#include <algorithm>
#include <vector>

namespace tarvik::local_cloud {
namespace {

std::optional<std::string> group_1(const Regex& pattern, const std::string& text)
{
    auto match = pattern.search(text);
    // Group 1 must take part in every match of the pattern, as its value is dereferenced here.
    return match ? std::optional(std::string(*match->group(1))) : std::nullopt;
}

}

bool has_letters(const std::string& text)
{
    return std::ranges::any_of(ascii_lower(text), [](char c) { return c >= 'a' && c <= 'z'; });
}

bool has_digits(const std::string& text)
{
    return std::ranges::any_of(text, [](char c) { return c >= '0' && c <= '9'; });
}

std::optional<Decimal> amount_in(const std::string& text)
{
    // Recognition may take the last letter of a currency for a sign.
    static const Regex AMOUNT(
        R"(^[^\w\d]*(?:[A-Z]{3}|Kč)?\s*(-?\d[\d\s.,]*)\s*(?:[A-Z]{3}|Kč?|€|\$|£)?\W*$)");
    // A rate before the amount is cut off: "21 % 1 050,00" leaves " 1 050,00". The pattern spans
    // the whole text and would not match with the rate in it.
    std::size_t rate = text.rfind('%');
    auto amount = group_1(AMOUNT, rate == std::string::npos ? text : text.substr(rate + 1));
    return amount ? convert_to_decimal(*amount) : std::nullopt;
}

std::optional<Date> date_in(const std::string& text)
{
    // Text without digits, such as a lone "May", never reaches the date parser.
    auto time = has_digits(text) ? convert_to_datetime(text, {"cs", "en", "de"}) : std::nullopt;
    return time ? std::optional(time->date()) : std::nullopt;
}

std::optional<std::string> number_in(const std::string& text)
{
    // The number has to end the text and may begin with letters: "No. FV-2024/15" gives
    // "FV-2024/15".
    static const Regex NUMBER(R"((?:^|[\s#])((?:[A-Za-z]+[-/]?)*\d[\w/-]*)\W*$)");
    return group_1(NUMBER, text);
}

std::optional<std::string> company_number_in(const std::string& text)
{
    static const Regex NUMBER(R"(^\W*(\d[\d ]*\d)\W*$)");
    auto number = group_1(NUMBER, text);
    return number ? std::optional(replace_all(*number, " ", "")) : std::nullopt;
}

std::optional<std::string> iban_in(const std::string& text)
{
    // 15 to 34 characters in all, counted after the blanks are gone.
    static const Regex IBAN_FORM(R"(^([A-Z]{2}\d{2}[A-Z0-9]{11,30})$)");
    return group_1(IBAN_FORM, replace_all(text, " ", ""));
}

std::optional<std::string> local_account_in(const std::string& text)
{
    static const Regex ACCOUNT_FORM(R"(^\W*((?:\d{1,6}-)?\d{2,10}/\d{4})\W*$)");
    return group_1(ACCOUNT_FORM, replace_all(text, " ", ""));
}

std::optional<std::string> bic_in(const std::string& text)
{
    // Eight characters or eleven. Unlike for the accounts above, blanks are not removed first.
    static const Regex BIC_FORM(R"(^([A-Z]{6}[A-Z0-9]{2}(?:[A-Z0-9]{3})?)$)");
    return group_1(BIC_FORM, text);
}

std::string currency_in(const std::string& text)
{
    static const std::vector<std::pair<std::string, std::string>> SIGNS{
        {"czk", "CZK"}, {"Kč", "CZK"},  {"eur", "EUR"}, {"€", "EUR"},   {"usd", "USD"},
        {"$", "USD"},   {"gbp", "GBP"}, {"£", "GBP"},   {"chf", "CHF"}, {"pln", "PLN"}};
    // The first sign in the list that occurs decides, so "100 EUR (2500 CZK)" gives CZK. The text
    // is also searched as it stands, because "Kč" has a capital that lower case would lose.
    for (const auto& [sign, code] : SIGNS)
        if (text.find(sign) != std::string::npos || ascii_lower(text).find(sign) != std::string::npos)
            return code;
    return "";
}

}
