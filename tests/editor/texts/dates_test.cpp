/*
 * Checks how locale names are reduced to known ones and how points in time and spans are written
 * for the user. The expected texts fix the time zone, the locale and the rounding, so a change in
 * any of them shows up as a different string.
 */
#include "editor/core/texts/dates.h"

#include <gtest/gtest.h>

using namespace tarvik;
using namespace tarvik::editor;
using namespace std::chrono_literals;

namespace {

TEST(Dates, KnowTheLocalesOfCldr)
{
    // An unknown country leaves the bare language, while a name without a known language ends at
    // English.
    for (const auto& [name, known] :
         {std::pair("cs_CZ", "cs_CZ"), std::pair("zh_CN", "zh_CN"), std::pair("cs_XX", "cs"),
          std::pair("C", "en"), std::pair("", "en"), std::pair("no locale at all", "en")})
        EXPECT_EQ(normalize_locale(name), known) << name;
}

TEST(Dates, StandInTheirOwnZoneUnlessOneIsAskedFor)
{
    const DateTime winter = parse_date_time("2025-01-31T14:05:09.125+01:00");
    EXPECT_EQ(format_datetime({}), "");
    EXPECT_EQ(format_datetime(winter, {.format = "short", .locale = "cs_CZ"}), "31.01.25 14:05");
    EXPECT_EQ(format_datetime(winter, {.locale = "de_DE"}), "31.01.2025, 14:05:09");
    EXPECT_EQ(format_datetime(winter, {.format = "d.M.y HH:mm:ss", .locale = "en"}), "31.1.2025 14:05:09");
    // 14:05 at +01:00 is 13:05 UTC, and New York is five hours behind that in winter.
    EXPECT_EQ(format_datetime(winter,
                              {.format = "HH:mm zzzz", .zone = TimeZone{"America/New_York"}, .locale = "en"}),
              "08:05 Eastern Standard Time");
    // 23:30 UTC is 01:30 in Prague, two hours ahead in summer, which also moves the date on.
    EXPECT_EQ(format_datetime(parse_date_time("2025-07-01T23:30:00"),
                              {.format = "d.M. HH:mm", .zone = TimeZone{"Europe/Prague"}}),
              "2.7. 01:30")
        << "a time without a zone is one of UTC";
}

TEST(Dates, TellSpansInTheirLargestUnits)
{
    // The 3 is the greatest number of units told, so the second in the first case below is
    // dropped.
    auto told = [](Duration span, DateUnit most = DateUnit::year, const char* locale = "en_US") {
        return format_timedelta_enhanced(span, most, 3, locale);
    };
    EXPECT_EQ(told(24h + 1h + 1min + 1s, DateUnit::day), "1 day, 1 hour, and 1 minute");
    // Units that are zero are left out and don't use up one of the three.
    EXPECT_EQ(told(24h + 5s), "1 day and 5 seconds");
    // 400 days are taken as 365, 30 and 5.
    EXPECT_EQ(told(24h * 400), "1 year, 1 month, and 5 days");
    EXPECT_EQ(told(24h * 400, DateUnit::day), "400 days");
    // What is less than a second is cut off, and the sign of a span is ignored.
    EXPECT_EQ(told(500ms), "0 seconds");
    EXPECT_EQ(told(-90s), "1 minute and 30 seconds");
    EXPECT_EQ(told(2h + 5min, DateUnit::year, "cs_CZ"), QString("2 hodiny a\u00a05 minut"));
    EXPECT_EQ(told(2h + 5min, DateUnit::year, "de"), "2 Stunden und 5 Minuten");
}

}
