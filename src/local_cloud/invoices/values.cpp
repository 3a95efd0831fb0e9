/*
 * Reads single values out of the text of an invoice: amounts, dates, invoice and company numbers,
 * bank accounts and currencies. Each reader takes one piece of text, tests its form with regular
 * expressions and gives an empty result when the form does not fit, so a caller can try several
 * readers on the same text. The readers keep nothing between calls except their compiled patterns,
 * which are built on first use. Invoice numbers and lone currency words are also checked against
 * the currency table in currency_in.
 */
#include "local_cloud/invoices/values.h"

#include "local_cloud/invoices/names.h"
#include "tarvik/base/text.h"
#include "tarvik/invoice/iban.h"
#include "tarvik/text/date_text.h"
#include "tarvik/text/normalize.h"
#include "tarvik/text/regex.h"

#include <algorithm>
#include <fmt/format.h>
#include <vector>

namespace tarvik::local_cloud {
namespace {

constexpr const char* IBAN_SIGNS = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ ";

// The pattern needs a group 1 that takes part in every match, as it is dereferenced unchecked.
std::optional<std::string> group_1(const Regex& pattern, const std::string& text)
{
    auto match = pattern.search(text);
    return match ? std::optional(std::string(*match->group(1))) : std::nullopt;
}

}

// Counts ASCII letters only, so a text of nothing but accented letters has none.
bool has_letters(const std::string& text)
{
    return std::ranges::any_of(ascii_lower(text), [](char c) { return c >= 'a' && c <= 'z'; });
}

bool has_digits(const std::string& text)
{
    return std::ranges::any_of(text, [](char c) { return c >= '0' && c <= '9'; });
}

std::string plain(const std::string& text)
{
    return ascii_lower(to_ascii(text));
}

// A text that holds more than one amount, or only a part of one, has none.
std::optional<Decimal> amount_in(const std::string& text)
{
    // Closes gaps around separators, so "1 234 , 50" becomes "1 234,50"; the blank between
    // thousands stays.
    static const Regex BLANK_AT_SIGN(R"(\s+(?=[.,'])|(?<=\d[.,'])\s+(?=\d))");
    // Recognition may take the last letter of a currency for a sign.
    static const std::string
        CURRENCY =
            R"((?:(?:EURO?|Euro|CZK|USD|GBP|CHF|PLN|(?:EU|US|GB)(?=\s*[€$£])|K[ČčCc]?|zł|€|\$|£)\s*){0,2})",
        MINUS = "([-\u2212\u2013]?)";
    // Group 3 is the whole part, 4 its thousands separator, which \4 forces to repeat, 5 the
    // decimal sign, 6 the cents. Groups 1, 2 and 7 are a minus before the currency, after it or
    // behind the number. Both ends are anchored, so any other word makes the match fail.
    static const Regex AMOUNT(R"(^[^\w(\-\u2212\u2013]*)" + MINUS + R"(\s*)" + CURRENCY + R"(\s*)" + MINUS +
                              R"(\s*([1-9]\d{0,2}(?:([\s.,'’])\d{3})(?:\4\d{3})*|\d+))" +
                              R"((?:([.,])(\d{1,2}|-{1,2}|\u2013|\u2014))?(-?)\s*)" + CURRENCY +
                              R"([^\w)]*$)");
    static const Regex TAKEN_AWAY(
        R"(^\$?\s?\(\s?([$£€]?\s?[\d,.]+\.\d\d)\s?\)$)"); // as American bookkeepers write it
    // Parentheses mean a negative amount: "(1,234.56)" is read again as "-1,234.56".
    if (const auto taken = TAKEN_AWAY.search(text))
        return amount_in("-" + std::string(*taken->group(1)));
    // A rate before the amount is dropped: "21 % 210,00" leaves " 210,00".
    const std::size_t rate = text.rfind('%');
    std::string amount = rate == std::string::npos ? text : text.substr(rate + 1);
    while (auto blank = BLANK_AT_SIGN.find(amount))
        amount.erase(blank->start, blank->size());
    const auto match = AMOUNT.search(amount);
    // One sign cannot part both thousands and cents, so "1.234.56" is refused, while "1.234" is
    // 1234.
    if (!match || (match->group(4) && match->group(4) == match->group(5)))
        return {};
    std::string number;
    const std::string whole(*match->group(3));
    for (char c : whole)
        if (c >= '0' && c <= '9')
            number += c;
    // Dashes in place of cents, as in "100,-", land in group 6 and not in group 7, so they add no
    // cents and do not make the amount negative.
    if (const auto cents = match->group(6); cents && has_digits(std::string(*cents)))
        number += "." + std::string(*cents);
    const bool is_negative =
        !match->group(1)->empty() || !match->group(2)->empty() || !match->group(7)->empty();
    return Decimal((is_negative ? "-" : "") + number);
}

std::optional<Date> date_in(const std::string& text, SlashDates order)
{
    // Matches only if both numbers can be a month. "03/25/2026" leaves no doubt and goes on to the
    // conversion below.
    static const Regex SLASHES(R"(^(\D*)(0?[1-9]|1[0-2])/(0?[1-9]|1[0-2])(/\d\d(?:\d\d)?\D*)$)");
    if (auto match = order == SlashDates::day_first ? std::nullopt : SLASHES.search(text)) {
        const std::string_view month = *match->group(2), day = *match->group(3);
        // With the order unknown, 03/04 could be either of two days, so no date is given; 05/05 is
        // the same day both ways.
        if (order == SlashDates::unknown && month != day)
            return {};
        // Month first: "03/04/2026" is turned into "04/03/2026" and read with the default order.
        return date_in(fmt::format("{}{}/{}{}", *match->group(1), day, month, *match->group(4)));
    }
    static const Regex WHOLE(R"((?<!\d)(?:\d{4}\W+\d\d?\W+\d\d?|\d\d?\W+\d\d?\W+\d\d(?:\d\d)?|\d{8})(?!\d)|)"
                             R"(\d+\W*[^\W\d]{3,}\W*\d+|[^\W\d]{3,}\W*\d+\D+\d+)");
    static const Regex ORDINAL(R"((?i)(?<=\d)(?:st|nd|rd|th)\b(?: of\b)?)"); // "1st of December 2026"
    // Each call cuts one ordinal ending, here leaving "1 December 2026", and starts again on the
    // shorter text.
    if (auto ordinal = ORDINAL.find(text))
        return date_in(text.substr(0, ordinal->start) + text.substr(ordinal->end), order);
    // The conversion is tried only if day, month and year all seem to be there, so "May 2026"
    // gives no date.
    auto time = WHOLE.find(text) ? convert_to_datetime(text, {"cs", "en", "de", "de_AT"}) : std::nullopt;
    return time ? std::optional(time->date()) : std::nullopt;
}

// All its parts, such as those of "RE 2026 4711", up to the first word: "2026-17 of 3 May".
std::optional<std::string> number_in(const std::string& text)
{
    // As in the other column: "130 00 Praha 3", "14 Tanner Row".
    static const Regex STREET(R"(^\d{1,4}[a-z]?,? [A-Z][a-z]+)");
    static const Regex LETTERS_AND_DIGITS(R"(^[A-Z]{2} \d+$)"); // as also Americans write their towns
    // Two capitals and digits, such as "RE 4711", may be an invoice number even if is_town accepts
    // them.
    if ((is_town(text) && !LETTERS_AND_DIGITS.find(text)) || STREET.find(text))
        return {};
    static const Regex START(R"(^\W*(?:(?:[Nn]o|[Nn]r|ID|[Nn]umber|[Nn]ummer|Zl|Zahl|[Čč]|[Čč]íslo)\b\W*)?)"),
        LETTERS(R"(^[A-Z]{1,5}[-/]?$)"), DIGITS(R"(^(?:[A-Za-z]+[-/.])*[A-Za-z]*\d(?:[\w/.-]*\w)?$)"),
        AMOUNT(R"(^\d{1,3}(?:\.\d{3})*(?:\.\d\d)$|^\d{1,3}(?:\.\d{3})+$)"),
        DATE(R"(^(?:\d{1,2}[./]\d{1,2}[./]\d{2,4}|\d{4}-\d\d-\d\d|\d\d?(?:st|nd|rd|th))$)");
    static const Regex OF_YEAR(R"(^\W*(\d{1,6} (?:aus|z roku) 20\d\d)\b)"); // "37 aus 2026"
    // Must come before the split into words, where "aus" would end the number after "37".
    if (const auto whole = group_1(OF_YEAR, text))
        return whole;
    std::string number;
    bool has_number = false;
    static const Regex APART(R"((?<=\d) / (?=\d{2,4}\b(?!\.\d)))"); // "31 / 2026"
    // START can match nothing at all, so its result is always there to dereference.
    std::string rest = replace_all(text.substr(START.find(text)->size()), "\u2013", "-");
    if (const auto blank = APART.find(rest))
        rest.replace(blank->start, blank->size(), "/");
    static const Regex SIGN_OF_WRITER(R"(\d/\d+ ([A-Z]{2,3})$)"); // "0093/27 BR"
    const auto sign = SIGN_OF_WRITER.search(rest);
    // Letters at the end count as a sign only if they are no currency: "BR" stays with the number,
    // "CZK" does not.
    const bool is_signed = sign && currency_in(std::string(*sign->group(1))).empty();
    // Short groups of capitals are taken only before the first part with digits. After it, further
    // parts with digits are joined by blanks until a word, date or amount ends the number, so "RE
    // 2026 4711" is kept whole.
    for (std::string part : split(rest, " ")) {
        if (is_signed && has_number && part == *sign->group(1)) {
            number += " " + part;
            break;
        }
        // Noted before the punctuation is stripped: a part that ends in a comma, semicolon or full
        // stop is still taken, but is the last.
        const bool is_last = part.ends_with(',') || part.ends_with(';') || part.ends_with('.');
        part.erase(part.find_last_not_of(".,;:)") + 1);
        const bool is_number = DIGITS.find(part) && !DATE.find(part) && !AMOUNT.find(part);
        if (!is_number && (has_number || !LETTERS.find(part)))
            break;
        number += (number.empty() ? "" : " ") + part;
        has_number |= is_number;
        if (is_last)
            break;
    }
    static const Regex PHONE(R"(^0\d+(?: \d+)+$)");
    // Letters alone are no number, and groups of digits that begin with 0, as in "0123 456 789",
    // are taken for a telephone number.
    return has_number && !PHONE.find(number) ? std::optional(number) : std::nullopt;
}

// The digits must stand alone in the text, at least two of them; blanks between them are removed,
// so "123 45 678" gives "12345678".
std::optional<std::string> company_number_in(const std::string& text)
{
    static const Regex NUMBER(R"(^\W*(\d[\d ]*\d)\W*$)");
    auto number = group_1(NUMBER, text);
    return number ? std::optional(replace_all(*number, " ", "")) : std::nullopt;
}

std::optional<std::string> iban_in(const std::string& text)
{
    static const Regex START(R"((?<!\w)[A-Z]{2}[\dO]\d(?=[\dA-Z ]{11}))");
    // A candidate that never parses does not end the search, which goes on behind its first four
    // characters.
    for (auto span = START.find(text); span; span = START.find(text, span->end)) {
        std::string number = text.substr(span->start);
        std::ranges::replace_if( // between its groups, or misread
            number, [](char c) { return std::string_view("().,-|'").find(c) != std::string_view::npos; },
            ' ');
        // Cuts at the first character no IBAN can hold. Of a following "Bank" the "B" remains, and
        // the loop below drops it as a group of its own.
        number.erase(std::min(number.size(), number.find_first_not_of(IBAN_SIGNS)));
        // Tries the longest text first and takes off the last group after each failure. Every
        // length is tried as it stands and then with O read as 0 behind the two letters of the
        // country.
        for (; number.size() > 4; number.erase(number.rfind(' ') == number.npos ? 0 : number.rfind(' ')))
            for (const std::string& digits :
                 {number, number.substr(0, 2) + replace_all(number.substr(2), "O", "0")})
                try {
                    return Iban::parse(digits).text;
                } catch (const IbanError&) { // one with the wrong check digits was misread
                }
    }
    return {};
}

// Compares the form only, without check digits, and the account must fill the whole text.
// checked_local_account_in finds one inside a sentence, but demands the check sums.
std::optional<std::string> local_account_in(const std::string& text)
{
    static const Regex ACCOUNT_FORM(R"(^\W*((?:\d{1,6}-)?\d{2,10}/\d{4})\W*$)");
    return group_1(ACCOUNT_FORM, replace_all(text, " ", ""));
}

std::optional<std::string> checked_local_account_in(const std::string& text)
{
    static const Regex ACCOUNT(R"((?<![\w/.-])(?:\d{2,6}-)?\d{6,10}/\d{4}(?![\w/-]))");
    // Weights from the right are 1, 2, 4, 8, 5, 10, 9, 7, 3, 6, the powers of 2 modulo 11. For
    // "19" the sum is 9*1 + 1*2 = 11, which passes.
    auto fits = [](std::string_view digits) {
        int sum = 0, weight = 1;
        for (std::size_t i = digits.size(); i-- > 0; weight = weight * 2 % 11)
            sum += (digits[i] - '0') * weight;
        return sum % 11 == 0;
    };
    const auto span = ACCOUNT.find(text);
    if (!span)
        return {};
    const std::string account = text.substr(span->start, span->size());
    const std::size_t dash = account.find('-'), slash = account.find('/');
    const std::size_t start = dash == account.npos ? 0 : dash + 1;
    // Prefix and account number are checked separately. Without a dash the prefix is empty, its
    // sum is 0 and it passes.
    const bool is_known = fits(std::string_view(account).substr(0, start > 0 ? dash : 0)) &&
                          fits(std::string_view(account).substr(start, slash - start));
    return is_known ? std::optional(account) : std::nullopt;
}

// The whole text must be the code, 8 or 11 characters in capitals without blanks.
std::optional<std::string> bic_in(const std::string& text)
{
    static const Regex BIC_FORM(R"(^([A-Z]{6}[A-Z0-9]{2}(?:[A-Z0-9]{3})?)$)");
    return group_1(BIC_FORM, text);
}

// An empty result means either no currency or more than one, so "100 CZK (4 EUR)" has none.
std::string currency_in(const std::string& text)
{
    static const std::vector<std::pair<Regex, std::string>> SIGNS = [] {
        std::vector<std::pair<Regex, std::string>> signs;
        for (const auto& [sign, code] : std::vector<std::pair<std::string, std::string>>{
                 {R"(\bCZK\b|\bK[čc]\b)", "CZK"},
                 {R"(\bEURO?\b|(?<![^\W\d])€)", "EUR"},
                 {R"(\bUSD\b|\bUS\$|(?<!\w)\$(?=\s?[-\d])|(?<=\d)\s?\$|^\W*\$\W*$|\(\$\))", "USD"},
                 {R"(\bGBP\b|£)", "GBP"},
                 {R"(\bCAD\b(?![ /-]?[a-z])|\bCA\$|\bC\$)", "CAD"},
                 {R"(\bCHF\b)", "CHF"},
                 {R"(\bPLN\b|\bzł)", "PLN"}})
            signs.emplace_back(Regex("(?i)" + sign), code);
        return signs;
    }();
    std::string found;
    for (const auto& [sign, code] : SIGNS)
        if (sign.find(text)) {
            // Each code has a single pattern in the table, so a second hit is a different
            // currency.
            if (!found.empty())
                return "";
            found = code;
        }
    return found;
}

bool is_currency(const std::string& text)
{
    // The form admits any three capitals, such as "VAT", and currency_in then sorts out those that
    // are no currency. Digits are not admitted, so "EUR 5" fails.
    static const Regex ONE_WORD(R"(^[^\w€$£]*(?:[A-Z]{3}|Euro|Kč|zł|[€$£])[^\w€$£]*$)");
    return ONE_WORD.find(text) && !currency_in(text).empty();
}

}
