#include "tarvik/run/localization.h"
#include "tarvik/run/time_span.h"

#include <gtest/gtest.h>

namespace tarvik {
namespace {

TEST(TimeSpan, LeavesOutWhatIsNothing)
{
    using namespace std::chrono;
    const std::string d = " " + gettext("word_days"), h = " " + gettext("word_hours"),
                      m = " " + gettext("word_minutes"), s = " " + gettext("word_seconds");
    EXPECT_EQ(format_timedelta(milliseconds(59'900)), "");
    EXPECT_EQ(format_timedelta(milliseconds(59'900), true), "59" + s);
    EXPECT_EQ(format_timedelta(hours(26) + seconds(184)), "26" + h + ", 3" + m);
    EXPECT_EQ(format_timedelta(hours(26) + seconds(184), true), "1" + d + ", 2" + h + ", 3" + m + ", 4" + s);
    EXPECT_EQ(format_timedelta(hours(2), true), "2" + h);
}

}
}
