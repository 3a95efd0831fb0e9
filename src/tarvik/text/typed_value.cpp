#include "tarvik/text/typed_value.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/decimal_arithmetic.h"
#include "tarvik/base/text.h"
#include "tarvik/text/amount.h"
#include "tarvik/text/characters.h"
#include "tarvik/text/date_text.h"
#include "tarvik/text/normalize.h"
#include "tarvik/text/regex.h"
#include "tarvik/text/similarity.h"

#include <algorithm>
#include <array>
#include <optional>
#include <vector>

namespace tarvik {

namespace {

std::string without_blanks(const std::string& text)
{
    std::string ascii = to_ascii(text);
    std::erase_if(ascii,
                  [](char sign) { return std::string_view(" \t\n\r").find(sign) != std::string_view::npos; });
    return ascii;
}

// As they are compared, each sign for itself.
std::string folded(const std::string& text)
{
    std::string result = ascii_lower(without_blanks(text));
    for (char& sign : result)
        sign = std::string_view("il|").find(sign) != std::string_view::npos ? '1' : sign == 'o' ? '0' : sign;
    return result;
}

bool has(const std::string& text, bool (*is_kind)(char))
{
    return std::ranges::any_of(text, is_kind);
}

struct Amount
{
    std::vector<Decimal> numbers; // 1.250 is another one to who writes a point before decimals
    std::string unit, plain;      // without unit and signs between thousands
    bool is_ambiguous = false;
};

std::optional<Amount> amount_in(const std::string& text)
{
    static const Regex AMOUNT(R"(^(\D*?)([+-]?)([1-9]\d{0,2}(?:[.,']\d{3})+|\d*)((?:[.,]\d+)?)(\D*)$)");
    const std::optional<RegexMatch> found = AMOUNT.search(without_blanks(text));
    if (!found)
        return {};
    const auto group = [&](std::size_t number) { return std::string(found->group(number).value_or("")); };
    Amount amount{.unit = ascii_lower(group(1) + group(5))};
    const std::string sign = group(2), grouped = group(3), decimals = group(4);
    std::string whole = grouped;
    std::erase_if(whole, [](char digit) { return !ascii::is_digit(digit); });
    amount.plain = sign + whole + decimals;
    if (const auto number = convert_to_decimal(amount.plain))
        amount.numbers.push_back(*number);
    amount.is_ambiguous =
        decimals.empty() && grouped.size() == whole.size() + 1 && grouped.find('\'') == grouped.npos;
    if (amount.is_ambiguous)
        amount.numbers.push_back(*convert_to_decimal(sign + grouped));
    if (amount.unit.find('%') != std::string::npos)
        for (std::size_t i = amount.numbers.size(); i-- > 0;)
            amount.numbers.push_back(amount.numbers[i] * Decimal("0.01"));
    return amount.numbers.empty() ? std::nullopt : std::optional(amount);
}

bool is_unit(const std::string& text)
{
    static const Regex UNIT("^(?:%|eur|usd|gbp|chf|czk|pln|huf|[$]|kc|zl|ft|px|pt|r?em|in|[cdkm]?m|[km]?g|t|"
                            "[cdhm]?l|m?s|min|h|std|deg[cf]?)?$");
    return UNIT.find(text).has_value();
}

// Other words belong to a text, as in "4020 Linz" or "12 b", and a number that begins with zeros is a code.
std::optional<Amount> typed_amount(const std::string& text)
{
    static const Regex CODE(R"(^\+?0\d{3}|^\+\d{7})");
    const std::optional<Amount> amount = amount_in(text);
    return amount && is_unit(amount->unit) && !CODE.find(without_blanks(text)) ? amount : std::nullopt;
}

// What stands around a number, without signs that may be anything.
std::string unit_in(const std::string& text)
{
    std::string unit = ascii_lower(without_blanks(text));
    std::erase_if(unit, [](char sign) { return !ascii::is_letter(sign) && sign != '%' && sign != '$'; });
    return unit == "$" ? "usd" : unit;
}

// A field may leave it out, or say more, as in "12 kg net".
bool shows_unit(const std::string& shown, const std::string& typed)
{
    const std::string unit = unit_in(shown), wanted = unit_in(typed);
    return wanted.empty() || unit.empty() || unit == wanted ||
           (!is_unit(unit) && unit.find(wanted) != unit.npos);
}

// What dates and times name, as people write days first and months first. Some fields take two digits of a
// year.
std::vector<std::array<int, 5>> times_in(const std::string& text)
{
    std::vector<std::array<int, 5>> times;
    if (has(text, ascii::is_digit))
        for (const char* language : {"de", "en"})
            for (const char* day : {"", "1.1.2000 "}) // for a time alone
                if (const auto time = convert_to_datetime(day + text, {language})) {
                    const DateTime::Fields parts = time->fields();
                    times.push_back({parts.year % 100, parts.month, parts.day, parts.hour, parts.minute});
                }
    return times;
}

bool have_common(const auto& some, const auto& others)
{
    return std::ranges::find_first_of(some, others) != some.end();
}

// Nothing where the two are no values of one kind.
std::optional<bool> are_same_value(const std::string& shown, const std::string& typed)
{
    if (folded(shown) == folded(typed))
        return true;
    if (const auto wanted = times_in(typed); !wanted.empty())
        if (const auto times = times_in(shown); !times.empty())
            return have_common(times, wanted);
    const std::optional<Amount> wanted = typed_amount(typed), amount = amount_in(shown);
    if (!wanted || !amount)
        return {};
    return have_common(amount->numbers, wanted->numbers) && shows_unit(amount->unit, wanted->unit);
}

// With signs between and words around it. More digits would make another number.
bool is_inside(const std::string& shown, const std::string& typed)
{
    const std::string all = folded(shown), wanted = folded(typed), signs = without_blanks(shown);
    if (wanted.empty())
        return false;
    const auto parts_number = [&](std::size_t place) {
        return place > 0 && place < signs.size() && ascii::is_digit(signs[place - 1]) &&
               ascii::is_digit(signs[place]);
    };
    for (std::size_t begin = all.find(wanted[0]); begin != all.npos; begin = all.find(wanted[0], begin + 1)) {
        std::size_t end = begin, found = 0;
        for (; end < all.size() && found < wanted.size(); ++end)
            if (all[end] == wanted[found])
                ++found;
            else if (ascii::is_letter_or_digit(all[end]))
                break;
        if (found == wanted.size() && !parts_number(begin) && !parts_number(end))
            return true;
    }
    return false;
}

// What of a text isn't in sight.
std::optional<std::string> hidden_start(const std::string& shown, const std::string& text)
{
    constexpr std::size_t CUT = 2, TELLING = 5; // letters at the edge, and behind them
    const std::string all = folded(text), seen = folded(shown);
    for (std::size_t cut = 0; cut <= CUT && cut + TELLING <= seen.size(); ++cut)
        if (all.ends_with(seen.substr(cut)))
            return all.substr(0, all.size() - (seen.size() - cut));
    return {};
}

}

bool shows_typed(const std::string& shown, const std::string& typed, const std::string& former)
{
    return are_same_value(shown, typed).value_or(folded(shown) != folded(former) && is_inside(shown, typed));
}

bool shows_added(const std::string& shown, const std::string& former, const std::string& typed)
{
    if (are_same_value(shown, former + typed).value_or(false))
        return true;
    const std::string all = folded(shown), added = folded(typed), held = folded(former);
    if (const std::size_t begin = all.rfind(added); begin != all.npos) {
        const std::size_t end = begin + added.size();
        const std::string rest = all.substr(end);
        const bool is_unit = typed_amount(typed) && amount_in(former) &&
                             !has(without_blanks(shown).substr(end), ascii::is_digit);
        if ((rest.empty() || is_unit) && (all.substr(0, begin) + rest).starts_with(held))
            return true;
    }
    static const Regex WORD(R"([^\W_]+)");
    const std::optional<RegexMatch> word = WORD.search(former);
    return (!word || all.find(folded(std::string(*word->group()))) == all.npos) && shows_typed(shown, typed);
}

bool has_same_end(const std::string& shown, const std::string& text)
{
    return hidden_start(shown, text).has_value();
}

bool is_end_of(const std::string& shown, const std::string& text)
{
    const std::string seen = folded(shown);
    const auto is_taken = [&](char sign) {
        return ascii::is_letter(sign)  ? has(seen, ascii::is_letter)
               : ascii::is_digit(sign) ? has(seen, ascii::is_digit)
                                       : seen.find(sign) != seen.npos;
    };
    const std::optional<std::string> hidden = hidden_start(shown, text);
    return hidden && std::ranges::all_of(*hidden, is_taken);
}

std::optional<std::string> plain_number(const std::string& text, const std::string& held)
{
    const std::optional<Amount> amount = typed_amount(text), former = amount_in(held);
    if (!amount || amount->is_ambiguous || amount->plain == text || !shows_unit(held, amount->unit))
        return {};
    const std::string both = amount->plain + (former ? former->plain : "");
    if (both.find('.') != both.npos && both.find(',') != both.npos)
        return {}; // it would make 75 of 7.5
    return amount->plain;
}

bool may_be_misread(const std::string& shown, const std::string& text)
{
    constexpr char32_t END_OF_LATIN = 0x370;
    const std::string read = folded(shown), wanted = folded(text);
    const auto letters_of = [](std::string part) {
        std::erase_if(part, [](char sign) { return !ascii::is_letter_or_digit(sign); });
        return part;
    };
    const auto signs_of = [](std::string part) {
        std::erase_if(part, [](char sign) { return ascii::is_letter_or_digit(sign) || sign == '_'; });
        return part;
    };
    const auto are_alike = [&](const std::string& one, const std::string& other) {
        return have_same_digits(letters_of(one), letters_of(other)) &&
               have_same_words(letters_of(one), letters_of(other));
    };
    return std::ranges::any_of(to_code_points(text),
                               [](char32_t c) { return c >= END_OF_LATIN && is_alphanumeric(c); }) ||
           (signs_of(read) == signs_of(wanted) &&
            (are_alike(read, wanted) ||
             are_alike(ascii_lower(without_blanks(shown)), ascii_lower(without_blanks(text)))));
}

bool shows_entered(const std::string& shown, const std::string& former, const std::string& typed)
{
    static const Regex WHOLE_DATE(R"(\d\D+\d+\D+\d)");
    if (shows_typed(shown, typed) || shows_added(shown, former, typed))
        return true;
    const bool is_date = !amount_in(shown) && !times_in(shown).empty() && times_in(typed).empty() &&
                         !WHOLE_DATE.search(typed),
               is_name = has(shown, ascii::is_letter) && !has(shown, ascii::is_digit) &&
                         !has(typed, ascii::is_letter) && has(typed, ascii::is_digit);
    return folded(shown) != folded(former) && (is_date || is_name);
}

bool is_start_of(const std::string& shown, const std::string& text)
{
    constexpr std::size_t CUT = 2, TELLING = 5; // letters at the edge, and before them
    const std::string seen = folded(shown);
    return seen.size() >= CUT + TELLING && folded(text).starts_with(seen.substr(0, seen.size() - CUT));
}

}
