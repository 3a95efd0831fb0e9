/*
 * Checks a schedule by its form: the text is put in small letters, compared with the named
 * schedules, then cut at white space into fields, which go with UNITS by position. A field is a
 * list of items, whose numbers and names number_in holds against the range of the unit. The fields
 * are not compared with each other, so a day that its month lacks, such as 31 February, passes.
 */
#include "editor/core/project/cron.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/number_text.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <optional>
#include <sstream>
#include <vector>

namespace tarvik::editor {

namespace {

struct Unit
{
    int first, last;
    std::vector<std::string> names = {}; // of its numbers, from the first one on
};

const Unit MINUTE{0, 59}, HOUR{0, 23}, DAY{1, 31},
    MONTH{1, 12, {"jan", "feb", "mar", "apr", "may", "jun", "jul", "aug", "sep", "oct", "nov", "dec"}},
    WEEKDAY{0, 7, {"sun", "mon", "tue", "wed", "thu", "fri", "sat"}}, SECOND{0, 59};
const Unit* const UNITS[]{&MINUTE, &HOUR, &DAY, &MONTH, &WEEKDAY, &SECOND}; // the seconds may be missing

std::optional<int> number_in(const std::string& text, const Unit& unit)
{
    // Names count from the unit's first number: "mar" is at index 2 and gives 1 + 2 = 3.
    if (auto name = std::ranges::find(unit.names, text); name != unit.names.end())
        return unit.first + static_cast<int>(name - unit.names.begin());
    const auto number = std::ranges::all_of(text, ascii::is_digit) ? number_from<int>(text) : std::nullopt;
    return number && unit.first <= *number && *number <= unit.last ? number : std::nullopt;
}

// "mon#2" and "L5" are the second Monday and the last Friday of a month.
bool is_weekday_of_month(const std::string& item)
{
    const std::vector<std::string> parts = split(item, "#");
    if (parts.size() == 2)
        return number_in(parts[0], WEEKDAY) && number_in(parts[1], {1, 5});
    return item.starts_with('l') && item.size() == 2 && number_in(item.substr(1), WEEKDAY);
}

// "*", "5", "mon-fri", "*/10", "8-18/2"
bool is_valid_item(const std::string& item, const Unit& unit)
{
    if (&unit == &DAY && item == "l") // the last one
        return true;
    const std::vector<std::string> parts = split(item, "/");
    // A step may be larger than the unit's range, but not 0.
    if (parts.size() > 2 || (parts.size() == 2 && !number_in(parts[1], {1, 1'000'000})))
        return false;
    if (parts[0] == "*")
        return true;
    const std::vector<std::string> ends = split(parts[0], "-");
    // Without a hyphen both ends are the same part, so "5" is checked as 5 to 5.
    const auto first = number_in(ends.front(), unit);
    auto last = &unit == &DAY && ends.back() == "l" ? unit.last : number_in(ends.back(), unit);
    // "fri-sun" is 5 to 0 and would fail as running backwards; with 7 it is 5 to 7.
    if (&unit == &WEEKDAY && ends.size() == 2 && last == 0) // a week may end with Sunday
        last = 7;
    return ends.size() <= 2 && first && last && *first <= *last;
}

bool is_valid_field(const std::string& field, const Unit& unit)
{
    const std::vector<std::string> items = split(field, ",");
    // One kind for the whole field: "mon,fri" and "mon#2,l5" pass, "mon,l5" doesn't.
    return std::ranges::all_of(items, [&](const std::string& item) { return is_valid_item(item, unit); }) ||
           (&unit == &WEEKDAY && std::ranges::all_of(items, is_weekday_of_month));
}

}

bool is_valid_cron(const std::string& cron)
{
    const std::string text = ascii_lower(cron);
    for (const char* name : {"@midnight", "@hourly", "@daily", "@weekly", "@monthly", "@yearly", "@annually"})
        if (text == name)
            return true;
    std::istringstream fields(text);
    std::size_t count = 0;
    // The count is compared before UNITS is indexed with it, so a seventh field is refused and not
    // looked up.
    for (std::string field; fields >> field; ++count)
        if (count == std::size(UNITS) || !is_valid_field(field, *UNITS[count]))
            return false;
    return count >= 5;
}

}
