/*
 * Checks that times and durations survive the way to text and back, that malformed text is refused
 * with ValueError, and that a time without an offset gets the one of the local zone.
 */
#include "tarvik/base/date_time.h"
#include "tarvik/base/errors.h"

#include <cstdlib>
#include <gtest/gtest.h>

using namespace tarvik;

TEST(TimePattern, ReadsWhatItWrites)
{
    const DateTime time({2024, 3, 15, 14, 5, 9, 123456}, std::chrono::hours(-5));
    const char* pattern = "%Y_%m_%d-%H_%M_%S_%f_%z";
    EXPECT_EQ(format_time(time, pattern), "2024_03_15-14_05_09_123456_-0500");
    EXPECT_EQ(parse_time("2024_03_15-14_05_09_123456_-0500", pattern), time);
    for (const char* wrong :
         {"2024_03_15-14_05_09", "2024_13_15-14_05_09_1_-0500", "2024_03_15-14_05_09_1_-0500x", ""})
        EXPECT_THROW(parse_time(wrong, pattern), ValueError) << wrong;
    // Day, month and hour may have a single digit, and without %z the result equals a time built
    // without an offset.
    EXPECT_EQ(parse_time("1-5-2026 9:05", "%d-%m-%Y %H:%M"), DateTime({2026, 5, 1, 9, 5}));
}

TEST(Duration, IsReadAndWrittenAsIsoText)
{
    // Written text is normalised: 90 minutes become 1H30M, two weeks 14 days and half an hour 30
    // minutes, while a zero still needs a unit.
    std::pair<const char*, const char*> cases[] = {
        {"P1DT2H3.5S", "P1DT2H3.5S"}, {"-PT90M", "-PT1H30M"}, {"P2W", "P14D"},
        {"PT0.5H", "PT30M"},          {"PT0S", "PT0S"},
    };
    for (const auto& [text, written] : cases)
        EXPECT_EQ(iso_text(parse_duration(text)), written);
    for (const char* wrong :
         {"", "P", "PT", "P12", "1D", "P1H", "PT1D", "P-1D", "PnanD", "PinfD", "P999999999999D"})
        EXPECT_THROW(parse_duration(wrong), ValueError) << wrong;
}

TEST(TimePattern, ATimeAsWrittenCanBeReadInTheLocalZone)
{
    for (const char* zone : {"Europe/Prague", ":Europe/Prague", "CET-1CEST,M3.5.0,M10.5.0/3"}) {
        // The zone changes in each round, so a zone remembered from the round before would give
        // wrong offsets.
        setenv("TZ", zone, 1);
        EXPECT_EQ(iso_text(DateTime({2024, 7, 1, 12}).as_local()), "2024-07-01T12:00:00+02:00") << zone;
        EXPECT_EQ(iso_text(DateTime({2024, 1, 1, 12}).as_local()), "2024-01-01T12:00:00+01:00") << zone;
        EXPECT_EQ(iso_text(parse_date_time("2024-07-01T00:30:00Z").in_local_zone()),
                  "2024-07-01T02:30:00+02:00");
    }
    unsetenv("TZ");
}
