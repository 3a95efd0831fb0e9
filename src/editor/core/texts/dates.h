#pragma once

#include "tarvik/base/date_time.h"

#include <QString>

#include <optional>
#include <string>

namespace tarvik::editor {

// A name of a locale that CLDR knows: of "en_XX" the language, of "C" or nothing "en".
std::string normalize_locale(const std::string& name);

struct DateTimeStyle
{
    std::string format = "medium";     // or "short", "long", "full", or a pattern such as "d.M.y HH:mm"
    std::optional<TimeZone> zone = {}; // else the time's own one; a time without any is one of UTC
    std::string locale = {};           // else that of the user interface
};

// A time as people of the locale write it; nothing for nothing.
QString format_datetime(const std::optional<DateTime>& time, const DateTimeStyle& style = {});

enum class DateUnit
{
    year,  // 365 days
    month, // 30 days
    day,
    hour,
    minute,
    second,
};

// "1 day, 2 hours, and 5 minutes": the largest units that are not zero, in whole numbers. The sign is
// dropped.
QString format_timedelta_enhanced(Duration span, DateUnit max_unit = DateUnit::year,
                                  std::size_t max_parts = 3, const std::string& locale = {});

}
