#include "tarvik/table/number_format.h"

#include "tarvik/base/text.h"

#include <cmath>

namespace tarvik {

bool is_date_format(std::string_view format)
{
    format = format.substr(0, format.find(';')); // the form for positive numbers
    for (std::size_t i = 0; i < format.size(); ++i) {
        char letter = format[i];
        if (letter == '"')
            i = format.find('"', i + 1);
        else if (letter == '\\' || letter == '_' || letter == '*') // before a letter to be shown
            ++i;
        else if (letter == '[') { // [h]:mm are hours beyond 24; others are colours, conditions and languages
            std::size_t end = format.find(']', i);
            std::string inside = ascii_lower(std::string(format.substr(i + 1, end - i - 1)));
            if (inside.size() <= 2 && inside.find_first_not_of("hms") == inside.npos)
                return true;
            i = end;
        } else if (std::string_view("dmhysDMHYS").find(letter) != std::string_view::npos)
            return true;
        if (i == format.npos)
            return false;
    }
    return false;
}

bool is_date_format(int builtin_number)
{
    return (builtin_number >= 14 && builtin_number <= 22) || (builtin_number >= 27 && builtin_number <= 36) ||
           (builtin_number >= 45 && builtin_number <= 47) || (builtin_number >= 50 && builtin_number <= 58);
}

DateTime excel_date(double days, bool since_1904)
{
    using std::chrono::milliseconds;
    static const DateTime FIRST({.year = 1899, .month = 12, .day = 30}),
        MAC({.year = 1904, .month = 1, .day = 1});
    if (!since_1904 && days >= 1 && days < 60)
        days += 1; // before the day that never was
    return (since_1904 ? MAC : FIRST) + milliseconds(std::llround(days * 86'400'000));
}

}
