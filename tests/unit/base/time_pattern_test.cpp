/*
 * Checks that a time written with a pattern is read back as the same time, and that a time without
 * an offset takes the local one.
 */
#include "tarvik/base/date_time.h"
#include "tarvik/base/errors.h"

#include <cstdlib>
#include <gtest/gtest.h>

using namespace tarvik;

TEST(TimePattern, reads_what_it_writes)
{
    const DateTime time({2024, 3, 15, 14, 5, 9, 123456}, std::chrono::hours(-5));
    const char* pattern = "%Y_%m_%d-%H_%M_%S_%f_%z";
    EXPECT_EQ(format_time(time, pattern), "2024_03_15-14_05_09_123456_-0500");
    EXPECT_EQ(parse_time("2024_03_15-14_05_09_123456_-0500", pattern), time);
    // These lack the last fields, name a month 13, go on after the offset or are empty.
    for (const char* wrong :
         {"2024_03_15-14_05_09", "2024_13_15-14_05_09_1_-0500", "2024_03_15-14_05_09_1_-0500x", ""})
        EXPECT_THROW(parse_time(wrong, pattern), ValueError) << wrong;
}

TEST(TimePattern, a_time_as_written_can_be_read_in_the_local_zone)
{
    // Prague is two hours ahead of UTC in July and one in January, so the offset must depend on
    // the date.
    setenv("TZ", "Europe/Prague", 1);
    EXPECT_EQ(iso_text(DateTime({2024, 7, 1, 12}).as_local()), "2024-07-01T12:00:00+02:00");
    EXPECT_EQ(iso_text(DateTime({2024, 1, 1, 12}).as_local()), "2024-01-01T12:00:00+01:00");
    unsetenv("TZ");
}
