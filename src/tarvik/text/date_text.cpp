/*
 * Reads a date out of free text, either from its numbers and month name or by comparing it with
 * the phrases that ICU writes for distances from now. convert_to_datetime tries ISO first, then
 * folds the text to lower-case ASCII words and asks the hinted languages in turn. For each, read
 * takes out the time, sorts the other words into numbers, a month and fillers, and lets
 * read_numbers give the numbers their meaning; relative has its turn when that fails. What ICU
 * tells about a language is gathered once and shared by all threads.
 */
#include "tarvik/text/date_text.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"
#include "tarvik/text/normalize.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <unicode/dtfmtsym.h>
#include <unicode/dtptngen.h>
#include <unicode/reldatefmt.h>

namespace tarvik {

namespace {

using Words = std::vector<std::string>;

// The names from ICU and the words of a text go through the same folding, so plain string
// comparison is enough to match them.
std::string folded(std::string_view text) // "12 . brezna 2024"
{
    return ascii_lower(normalize_string(text));
}

std::string folded(const icu::UnicodeString& text)
{
    std::string utf8;
    return folded(text.toUTF8String(utf8));
}

// How one language writes dates.
class DateLanguage
{
public:
    explicit DateLanguage(const std::string& code) : locale_(code.c_str())
    {
        UErrorCode status = U_ZERO_ERROR;
        icu::DateFormatSymbols symbols(locale_, status);
        using Symbols = icu::DateFormatSymbols;
        // Both contexts are needed, since a language may inflect: Czech has "března" within a date
        // and "březen" standing alone.
        for (auto context : {Symbols::FORMAT, Symbols::STANDALONE})
            for (auto width : {Symbols::WIDE, Symbols::ABBREVIATED}) {
                int count = 0;
                const icu::UnicodeString* names = symbols.getMonths(count, context, width);
                // Only the first word of a folded name counts, so "Sept." is stored as "sept"
                // without its point. The index starts at 0, the month at 1, and emplace keeps the
                // first number if a name comes again.
                for (int i = 0; i < count; ++i)
                    months_.emplace(split(folded(names[i]), " ")[0], i + 1);
                names = symbols.getWeekdays(count, context, width);
                for (int i = 0; i < count; ++i)
                    fillers_.insert(split(folded(names[i]), " ")[0]);
            }
        std::unique_ptr<icu::DateTimePatternGenerator> patterns(
            icu::DateTimePatternGenerator::createInstance(locale_, status));
        // English gives "M/d/y", so the month is first. Czech has the day before the month, and a
        // pattern that begins with the year does not count as month first either.
        icu::UnicodeString pattern = patterns->getBestPattern("yMd", status);
        month_first_ =
            pattern.indexOf(u'M') < pattern.indexOf(u'd') && pattern.indexOf(u'y') > pattern.indexOf(u'd');
    }

    std::optional<int> month(const std::string& word) const // "march", "mar", also "sept"
    {
        // The whole name must be tried before prefixes: the Czech "cerven" is June, yet
        // "cervenec", July, begins with it too.
        if (auto found = months_.find(word); found != months_.end())
            return found->second;
        // Numbers are collected, not names, so several forms of one month still agree. "cer" fits
        // June and July and therefore gives nothing.
        std::set<int> candidates;
        for (const auto& [name, number] : months_)
            if (word.size() >= 3 && name.starts_with(word))
                candidates.insert(number);
        return candidates.size() == 1 ? std::optional(*candidates.begin()) : std::nullopt;
    }

    bool month_first() const { return month_first_; }
    bool is_filler(const std::string& word) const { return fillers_.contains(word); }

    // "yesterday", "před 3 dny": a text that the language itself would write for a distance from now.
    std::optional<DateTime> relative(const std::string& text, const DateTime& now) const
    {
        // The first number in the text, or 0 without one, which only repeats a distance tried
        // anyway.
        double count = 0;
        if (auto digit = text.find_first_of("0123456789"); digit != text.npos)
            std::from_chars(text.data() + digit, text.data() + text.size(), count);
        UErrorCode status = U_ZERO_ERROR;
        icu::RelativeDateTimeFormatter formatter(locale_, status);
        // No phrase is parsed: each distance is written out by ICU, folded and compared. For "pred
        // 3 dny" the count is 3, and the distance -3 days writes the same, so the result is now
        // minus 72 hours. The fixed distances up to 2 are for phrases without a digit, such as
        // "yesterday".
        for (auto [unit, length] : {std::pair(UDAT_REL_UNIT_DAY, std::chrono::hours(24)),
                                    {UDAT_REL_UNIT_WEEK, std::chrono::hours(24 * 7)},
                                    {UDAT_REL_UNIT_HOUR, std::chrono::hours(1)}})
            for (double distance : {0.0, 1.0, -1.0, 2.0, -2.0, count, -count}) {
                icu::UnicodeString words, numbers;
                formatter.format(distance, unit, words, status);
                formatter.formatNumeric(distance, unit, numbers, status);
                if (U_SUCCESS(status) && (folded(words) == text || folded(numbers) == text))
                    return now + length * static_cast<int>(distance);
            }
        return {};
    }

private:
    icu::Locale locale_;
    std::map<std::string, int> months_;
    std::set<std::string> fillers_ = {".",  ",",  "/",  "-",   "of",  "at", "dne", "v",
                                      "ve", "o",  "um", "den", "der", "am", "st",  "nd",
                                      "rd", "th", "h",  "hod", "uhr", "r",  "roku"};
    bool month_first_ = false;
};

const DateLanguage& language(const std::string& code)
{
    static std::mutex mutex;
    // The entries of a std::map stay where they are and none is erased, so a reference remains
    // valid after the lock is released. Afterwards only const methods are called on it.
    static auto* languages = new std::map<std::string, DateLanguage>;
    std::lock_guard lock(mutex);
    return languages->try_emplace(code, code).first->second;
}

bool is_number(const std::string& word)
{
    // Needs a word that is not empty, which words_of ensures.
    return ascii::is_digit(word[0]);
}

// "30pm" and "12th" are two words.
Words words_of(const std::string& text)
{
    Words words;
    for (std::string word : split(text, " ")) {
        // A word of digits alone gives npos, which min turns into its length, so it stays whole.
        auto digits = std::min(word.find_first_not_of("0123456789"), word.size());
        if (digits > 0 && digits < word.size()) {
            words.push_back(word.substr(0, digits));
            word.erase(0, digits);
        }
        if (!word.empty())
            words.push_back(std::move(word));
    }
    return words;
}

int number(const std::string& word)
{
    // Stays -1 when the word does not begin with a digit or the value is too large for an int.
    int value = -1;
    std::from_chars(word.data(), word.data() + word.size(), value);
    return value;
}

// Takes "14 : 30 [: 15] [pm]" out of the words.
void take_time(Words& words, DateTime::Fields& fields)
{
    auto colon = std::ranges::find(words, ":");
    // A colon without a word on both sides is no time; it stays among the words, and read then
    // refuses the text unless it is a filler.
    if (colon == words.begin() || colon == words.end() || colon + 1 == words.end())
        return;
    auto start = colon - 1, end = colon + 2;
    fields.hour = number(*start);
    fields.minute = number(*(colon + 1));
    if (words.end() - end >= 2 && *end == ":") {
        fields.second = number(*(end + 1));
        end += 2;
    }
    if (end != words.end() && (*end == "am" || *end == "pm")) {
        // The remainder makes 12 am 0 and 12 pm 12, while 2 pm becomes 14.
        fields.hour = fields.hour % 12 + (*end == "pm" ? 12 : 0);
        ++end;
    }
    words.erase(start, end);
}

int year(const std::string& word)
{
    // Up to two digits are a short year: "24" is 2024, "68" is 2068 and "69" is 1969.
    int value = number(word);
    return word.size() > 2 ? value : value < 69 ? 2000 + value : 1900 + value;
}

// Takes the date out of numbers that stand in the order of the language, or begin with the year.
bool read_numbers(const Words& numbers, bool with_month_name, bool month_first, bool may_swap,
                  DateTime::Fields& fields)
{
    bool year_first = numbers[0].size() == 4;
    if (with_month_name) { // "12 2024", "2024 12", "12", "2024"
        // A single number beside a month name is the day, unless its four digits make it a year;
        // then the day is the first of the month. A missing year leaves the one that read put in.
        bool has_day = numbers.size() == 2 || !year_first;
        fields.day = has_day ? number(numbers[year_first ? 1 : 0]) : 1;
        if (numbers.size() == 2 || year_first)
            fields.year = year(numbers[year_first ? 0 : 1]);
        return numbers.size() <= 2;
    }
    if (numbers.size() != 3)
        return false;
    fields.year = year(numbers[year_first ? 0 : 2]);
    int first = number(numbers[year_first ? 1 : 0]), second = number(numbers[year_first ? 2 : 1]);
    // After a leading year the month follows whatever the language does: "2024-3-12" is 12 March.
    bool first_is_month = year_first || month_first;
    // With a day-first language "3/15/24" has 15 in the place of the month, so the two change
    // roles and it becomes 15 March.
    if (may_swap && !year_first && (first_is_month ? first : second) > 12)
        first_is_month = !first_is_month;
    fields.month = first_is_month ? first : second;
    fields.day = first_is_month ? second : first;
    return true;
}

std::optional<DateTime> read(const std::string& text, const DateLanguage& language, const DateTime& now)
{
    Words words = words_of(text);
    // With slashes both orders are in use, so a month above 12 tells that the other one is meant.
    bool may_swap = std::ranges::find(words, "/") != words.end();
    DateTime::Fields fields{.year = now.fields().year};
    // Must come before the words are sorted, or hour and minute would count as numbers of the
    // date.
    take_time(words, fields);

    bool has_month_name = false;
    Words numbers;
    // One unknown word refuses the whole text. So does a second month name, unless it is a filler
    // as well.
    for (const std::string& word : words) {
        if (is_number(word)) {
            numbers.push_back(word);
        } else if (auto month = language.month(word); month && !has_month_name) {
            fields.month = *month;
            has_month_name = true;
        } else if (!language.is_filler(word)) {
            return {};
        }
    }
    // read_numbers looks at the first number, so a text without any must stop here.
    if (numbers.empty() || !read_numbers(numbers, has_month_name, language.month_first(), may_swap, fields))
        return {};
    return DateTime(fields);
}

}

std::optional<DateTime> convert_to_datetime(std::string_view text,
                                            const std::vector<std::string>& language_hint)
{
    try {
        return parse_date_time(trim(text));
    } catch (const ValueError&) { // no ISO text
    }
    const std::string normalized = folded(text);
    // Built from the fields alone, so that a time counted from it has no offset.
    const DateTime now = DateTime(DateTime::now_local().fields());
    for (const std::string& code : language_hint) {
        // An impossible date ends only this attempt: the same language may still know the text as
        // a relative one, and the next languages follow.
        try {
            if (auto time = read(normalized, language(code), now))
                return time;
        } catch (const ValueError&) { // a day that no calendar has
        }
        if (auto time = language(code).relative(normalized, now))
            return time;
    }
    return {};
}

}
