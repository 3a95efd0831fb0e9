#include "tarvik/text/similarity.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <string>
#include <utility>
#include <vector>

namespace tarvik {

namespace {

constexpr double WORD_PENALTY = 0.01;
constexpr std::size_t LONGEST_PREFIX = 4;

// The characters of `text` that `other` has near the same position. Each one found is marked in a copy of
// `other`, where it comes first and not where it was seen; a "*" in `text` finds such marks.
template <class Text>
std::basic_string<typename Text::value_type> matching(Text text, Text other)
{
    std::size_t reach = std::min(text.size(), other.size()) / 2;
    std::basic_string<typename Text::value_type> unused(other), matches;
    for (std::size_t i = 0; i < text.size(); ++i) {
        std::size_t found = unused.find(text[i], i > reach ? i - reach : 0);
        if (found == unused.npos || found > i + reach)
            continue;
        matches += text[i];
        unused[unused.find(text[i])] = '*';
    }
    return matches;
}

template <class Text>
double jaro(Text first, Text second)
{
    if (first.size() > second.size())
        std::swap(first, second);
    auto matches = matching(first, second), reverse = matching(second, first);
    if (matches.empty() || reverse.empty())
        return 0.0;
    std::size_t different = 0;
    for (std::size_t i = 0; i < std::min(matches.size(), reverse.size()); ++i)
        different += matches[i] != reverse[i];

    auto count = static_cast<double>(matches.size());
    return (count / static_cast<double>(first.size()) +
            static_cast<double>(reverse.size()) / static_cast<double>(second.size()) +
            (count - static_cast<double>(different / 2)) / count) /
           3;
}

template <class Text>
double jaro_winkler(Text first, Text second, double scaling)
{
    double score = jaro(first, second);
    auto [end, _] = std::ranges::mismatch(first.substr(0, LONGEST_PREFIX), second.substr(0, LONGEST_PREFIX));
    auto prefix = static_cast<double>(end - first.begin());
    return std::nearbyint((score + scaling * prefix * (1 - score)) * 100) / 100; // ties go to the even one
}

using ascii::is_digit;

// The digit that a letter looks like; other signs stay.
char as_digit(char c)
{
    constexpr std::string_view LETTERS = "oilzsbOILZSB", DIGITS = "011258011258";
    std::size_t place = LETTERS.find(c);
    return place == LETTERS.npos ? c : DIGITS[place];
}

// How many letters and signs must be added, removed or replaced to make one text of the other. When digits
// stay, it costs more than any text is long to change one.
std::size_t changes_between(std::string_view first, std::string_view second, bool digits_stay)
{
    const std::size_t too_many = first.size() + second.size() + 1;
    auto cost = [&](char c) { return digits_stay && is_digit(c) ? too_many : 1; };
    std::vector<std::size_t> costs{0};
    for (char b : second)
        costs.push_back(costs.back() + cost(b));
    for (char a : first) {
        std::size_t diagonal = std::exchange(costs[0], costs[0] + cost(a));
        for (std::size_t i = 0; i < second.size(); ++i) {
            char b = second[i];
            std::size_t replaced = diagonal + (as_digit(a) == as_digit(b) ? 0 : std::max(cost(a), cost(b)));
            diagonal = costs[i + 1];
            costs[i + 1] = std::min({replaced, diagonal + cost(a), costs[i] + cost(b)});
        }
    }
    return costs.back();
}

bool is_thick_letter(char c)
{
    return ascii::is_letter(c) && std::string_view("ijlIJ").find(c) == std::string_view::npos;
}

// Whether the longer word begins or ends with the shorter one, and goes on with more than thin letters.
bool is_continued(std::string_view word, std::string_view longer)
{
    if (longer.starts_with(word))
        longer.remove_prefix(word.size());
    else if (longer.ends_with(word))
        longer.remove_suffix(word.size());
    else
        return false;
    return std::ranges::any_of(longer, is_thick_letter);
}

// In small letters, with one for two where these look like it or are the same.
std::string joined_letters(std::string_view text)
{
    std::string result = ascii_lower(std::string(text));
    for (auto [two, one] : {std::pair("rn", "m"), std::pair("vv", "w"), std::pair("cl", "d")})
        result = replace_all(result, two, one);
    const auto [repeated, end] = std::ranges::unique(result);
    result.erase(repeated, end);
    return result;
}

// What recognition may take for each other.
bool look_alike(char a, char b)
{
    constexpr std::string_view SHAPES[] = {"ijlftr1", "oceadgqbp069", "nhumrvyw", "sgz2358", "kxhb"};
    return a == b || std::ranges::any_of(SHAPES, [&](std::string_view shape) {
               return shape.find(a) != shape.npos && shape.find(b) != shape.npos;
           });
}

// Whether letters differ that nobody misreads. What only ends in another way may be another form of the word:
// "calculate" and "calculator", but not "country" and "county" or "birthday" and "birthplace".
bool is_other_word(std::string_view first, std::string_view second)
{
    constexpr std::size_t LONGEST_ENDING = 3;
    std::string one = joined_letters(first), other = joined_letters(second);
    const auto [end, other_end] = std::ranges::mismatch(one, other);
    one.erase(one.begin(), end);
    other.erase(other.begin(), other_end);
    const std::size_t length = std::max(one.size(), other.size());
    while (!one.empty() && !other.empty() && one.back() == other.back()) {
        one.pop_back();
        other.pop_back();
    }
    if (std::ranges::equal(one, other, look_alike) || std::ranges::is_permutation(one, other) ||
        std::ranges::none_of(one + other, is_thick_letter))
        return false;
    return std::max(one.size(), other.size()) < length || length > LONGEST_ENDING;
}

bool is_same_word(std::string_view first, std::string_view second)
{
    if (first.size() > second.size())
        std::swap(first, second);
    const bool is_misread = second.size() < 3 || std::ranges::none_of(second, ascii::is_letter) ||
                            changes_between(first, second, false) <= second.size() / 2;
    return is_misread && !is_continued(first, second) && !is_other_word(first, second);
}

}

bool have_same_digits(std::string_view first, std::string_view second)
{
    if (std::ranges::none_of(first, is_digit) && std::ranges::none_of(second, is_digit))
        return true;
    return changes_between(first, second, true) == changes_between(first, second, false);
}

bool have_same_words(std::string_view first, std::string_view second)
{
    const std::vector<std::string> words = split(first, " "), others = split(second, " ");
    if (words.size() != others.size()) // recognition has split or joined some
        return is_same_word(join(words, ""), join(others, ""));
    int other_signs = 0; // 1.000,33 is not 1,000.33
    for (std::size_t i = 0; i < words.size(); ++i)
        other_signs +=
            words[i] != others[i] && std::ranges::none_of(words[i] + others[i], ascii::is_letter_or_digit);
    return other_signs < 2 && std::ranges::equal(words, others, is_same_word);
}

bool has_other_ending(std::string_view first, std::string_view second)
{
    auto letters = [](std::string_view text) {
        return joined_letters(replace_all(std::string(text), " ", ""));
    };
    const std::string one = letters(first), other = letters(second);
    const auto [end, other_end] = std::ranges::mismatch(one, other);
    return one.end() - end != other.end() - other_end && std::any_of(end, one.end(), is_thick_letter) &&
           std::any_of(other_end, other.end(), is_thick_letter);
}

double JaroDistance::get_jaro_distance(std::string_view first, std::string_view second, bool winkler,
                                       bool winkler_adjustment, double scaling)
{
    if (first.empty() || second.empty())
        return -0.1;
    auto distance = [&](auto a, auto b) {
        return winkler && winkler_adjustment ? jaro_winkler(a, b, scaling) : jaro(a, b);
    };
    if (is_ascii(first) && is_ascii(second))
        return distance(first, second);
    return distance(std::u32string_view(to_code_points(first)), std::u32string_view(to_code_points(second)));
}

double get_jaro_sim(std::string_view searched, std::optional<std::string_view> text, double scaling_factor)
{
    if (!text)
        return std::numeric_limits<double>::quiet_NaN();
    auto blanks = [](std::string_view words) { return std::ranges::count(words, ' '); };
    double penalty = WORD_PENALTY * static_cast<double>(std::abs(blanks(searched) - blanks(*text)));
    return std::max(0.0,
                    JaroDistance::get_jaro_distance(searched, *text, true, true, scaling_factor) - penalty);
}

}
