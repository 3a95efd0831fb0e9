/*
 * Decides what a YAML scalar without quotes means and, the other way round, how a text is written
 * so that it comes back as a text. Reading compares the scalar with the fixed words first and then
 * offers it to the integer, real and time readings in turn; the first that yields a value wins,
 * and what none accepts stays a text. Writing chooses between plain, single-quoted and
 * double-quoted form by the code points and the shape of the text.
 */
#include "tarvik/record/yaml_scalar.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <fmt/format.h>
#include <limits>
#include <optional>
#include <regex>

namespace tarvik::yaml {

namespace {

constexpr std::size_t LONGEST_NUMBER = 200;          // std::regex needs stack for every character
constexpr double LARGEST_EXACT = 9007199254740992.0; // a double holds every integer up to it

// A word counts in three forms: yes, Yes, YES.
bool is_word(std::string_view text, std::initializer_list<std::string_view> words)
{
    // The capital form is computed from the first character, so each listed word must be non-empty
    // and begin with a lower-case letter. "yes" also matches "Yes" and "YES", but not "yES".
    return std::ranges::any_of(words, [&](std::string_view word) {
        std::string capital(word);
        capital[0] = static_cast<char>(capital[0] - 'a' + 'A');
        return text == word || text == capital || text == ascii_upper(std::string(word));
    });
}

// "190:20:30" counts in sixties.
double in_sixties(const std::string& text)
{
    double total = 0;
    // The example gives (190 * 60 + 20) * 60 + 30 = 685230. A text without a colon is a single
    // part and comes back as its own value, so real() can send ordinary numbers through here too.
    for (const std::string& part : split(text, ":")) {
        double digit = 0;
        std::from_chars(part.data(), part.data() + part.size(), digit);
        total = total * 60 + digit;
    }
    return total;
}

std::optional<Value> integer(std::string_view text)
{
    static const std::regex FORM(
        "[-+]?(0b[01_]+|0[0-7_]+|0|[1-9][0-9_]*|0x[0-9a-fA-F_]+|[1-9][0-9_]*(:[0-5]?[0-9])+)");
    if (!std::regex_match(text.begin(), text.end(), FORM))
        return {};
    bool negative = text.starts_with('-');
    std::string digits = replace_all(std::string(text), "_", "");
    if (negative || text.starts_with('+'))
        digits.erase(0, 1);
    if (digits.find(':') != std::string::npos) {
        double number = in_sixties(digits);
        // Beyond this limit the sum in a double may have been rounded, so the scalar is left a
        // text instead of becoming a slightly different number.
        if (number > LARGEST_EXACT)
            return {};
        return static_cast<std::int64_t>(negative ? -number : number);
    }
    // Underscores are gone by now, so "0_" has become "0" and counts as decimal, while "010" is
    // octal and gives 8.
    int base = digits.starts_with("0b")                ? 2
               : digits.starts_with("0x")              ? 16
               : digits.size() > 1 && digits[0] == '0' ? 8
                                                       : 10;
    if (base == 2 || base == 16)
        digits.erase(0, 2);
    // from_chars accepts a minus but no "0x" or "0b", so the sign returns only after the prefix is
    // cut: "-0x1F" becomes "-1F" and then -31.
    if (negative)
        digits.insert(0, 1, '-');
    std::int64_t number = 0;
    auto [stop, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number, base);
    if (error == std::errc::result_out_of_range && base == 10)
        return Value(Decimal(digits)); // exact, however long
    return error == std::errc() ? std::optional<Value>(number) : std::nullopt;
}

std::optional<Value> real(std::string_view text)
{
    // A point is required and an exponent needs its sign: "1.5e+3" is 1500, while "1e3" and
    // "1.5e3" stay texts.
    static const std::regex FORM(
        "[-+]?[0-9][0-9_]*\\.[0-9_]*([eE][-+][0-9]+)?|\\.[0-9][0-9_]*([eE][-+][0-9]+)?|"
        "[-+]?[0-9][0-9_]*(:[0-5]?[0-9])+\\.[0-9_]*");
    bool negative = text.starts_with('-');
    std::string_view size = negative || text.starts_with('+') ? text.substr(1) : text;
    if (size.starts_with('.') && is_word(size.substr(1), {"inf"}))
        return negative ? -HUGE_VAL : HUGE_VAL;
    if (text == ".nan" || text == ".NaN" || text == ".NAN")
        return std::nan("");
    if (!std::regex_match(text.begin(), text.end(), FORM))
        return {};
    // The sign is applied to the finished sum, so that it covers all parts: "-1:30.5" is -(60 +
    // 30.5) = -90.5.
    double number = in_sixties(replace_all(std::string(size), "_", ""));
    return negative ? -number : number;
}

std::optional<Value> time(std::string_view text)
{
    static const std::regex FORM(
        "([0-9]{4})-([0-9]{1,2})-([0-9]{1,2})(?:(?:[Tt]|[ \\t]+)([0-9]{1,2}):([0-9]{2}):"
        "([0-9]{2})(?:\\.([0-9]*))?(?:[ \\t]*(?:(Z)|([-+])([0-9]{1,2})(?::([0-9]{2}))?))?)?");
    std::match_results<std::string_view::const_iterator> parts;
    if (!std::regex_match(text.begin(), text.end(), parts, FORM))
        return {};
    auto number = [&](std::size_t group) { return parts[group].matched ? std::stoi(parts[group].str()) : 0; };
    DateTime::Fields fields{number(1), number(2), number(3), number(4), number(5), number(6)};
    bool only_date = !parts[4].matched;
    // A date alone needs two digits for month and day. "2026-1-5" stays a text, but "2026-1-5
    // 10:00:00" is a time.
    if (only_date && (parts[2].length() != 2 || parts[3].length() != 2))
        return {};
    // Pads or cuts the fraction to six digits: "5" becomes "500000", half a second, and a seventh
    // digit is dropped.
    if (parts[7].length() > 0)
        fields.microsecond = std::stoi((parts[7].str() + "00000").substr(0, 6));
    // Stays empty when no zone is written, which differs from the zero of "Z". The sign covers the
    // minutes as well: "-03:30" is -12600 seconds.
    std::optional<std::chrono::seconds> offset;
    if (parts[8].matched)
        offset = std::chrono::seconds(0);
    else if (parts[9].matched)
        offset = (std::chrono::hours(number(10)) + std::chrono::minutes(number(11))) *
                 (parts[9].str() == "-" ? -1 : 1);
    DateTime time(fields, offset);
    return only_date ? Value(time.date()) : Value(time);
}

bool is_printable(char32_t c)
{
    // Line breaks and tabs fail this test too, which is how written_text comes to put them in
    // double quotes.
    return (c >= 0x20 && c < 0x7F) || (c >= 0xA0 && c < 0xD800 && c != 0x2028 && c != 0x2029) ||
           (c >= 0xE000 && c < 0xFFFE && c != 0xFEFF) || c >= 0x10000;
}

std::string in_double_quotes(const std::u32string& text)
{
    std::string quoted = "\"";
    for (char32_t c : text) {
        if (c == '"' || c == '\\')
            quoted += {'\\', static_cast<char>(c)};
        else if (c == '\n')
            quoted += "\\n";
        else if (c == '\t')
            quoted += "\\t";
        else if (is_printable(c))
            append_utf8(quoted, c);
        else
            quoted += fmt::format("\\u{:04X}", static_cast<std::uint32_t>(c));
    }
    return quoted + "\"";
}

// Names, sentences, paths and addresses. Whatever could be read as something else, in whatever version of
// YAML, begins or ends otherwise or is one of the words.
bool is_safe_plain(std::string_view text)
{
    auto letter = [](char c) { return ascii::is_letter(c) || c == '_' || c == '/' || (c & 0x80) != 0; };
    // "y" and "n" are in the list although plain_scalar leaves them texts, because other readers
    // take them for booleans.
    return !text.empty() && letter(text.front()) && text.back() != ' ' && text.back() != ':' &&
           text.find(": ") == text.npos && text.find(" #") == text.npos &&
           !is_word(text, {"null", "true", "false", "yes", "no", "on", "off", "y", "n"});
}

}

Value plain_scalar(std::string_view text)
{
    if (text.empty() || text == "~" || is_word(text, {"null"}))
        return {};
    if (is_word(text, {"true", "yes", "on"}))
        return true;
    if (is_word(text, {"false", "no", "off"}))
        return false;
    // The first character spares most words the three patterns. A number of more than 200
    // characters stays a text.
    if (text.size() <= LONGEST_NUMBER && std::string_view("-+.0123456789").find(text.front()) != text.npos)
        for (auto reading : {integer, real, time})
            if (auto value = reading(text))
                return *value;
    return text;
}

std::string written_text(std::string_view text)
{
    std::u32string points = to_code_points(text);
    if (!std::ranges::all_of(points, is_printable))
        return in_double_quotes(points);
    std::string valid = to_utf8(points);
    // Inside single quotes only the quote itself needs doubling: 3 o'clock becomes '3 o''clock'.
    // An empty text is not plain either and becomes ''.
    return is_safe_plain(valid) ? valid : "'" + replace_all(valid, "'", "''") + "'";
}

}
