/*
 * Compares is_valid_cron with is_valid of the Python library croniter, first on chosen edge cases
 * and then on 20,000 generated expressions. The library is the reference, so no expected results
 * are written down.
 */
#include "editor/core/project/cron.h"
#include "editor/core/python/reference.h"
#include "support/python.h"

#include <gtest/gtest.h>

#include <random>

using namespace tarvik;
using namespace tarvik::editor;

namespace {

TEST(Cron, IsWhatItsLibraryTakes)
{
    need_python();
    const PyRef library = PyRef::imported("croniter", "croniter").attribute("is_valid");
    const auto expect_same = [&](const std::string& cron) {
        EXPECT_EQ(is_valid_cron(cron), library.call({Value(cron)}).truth()) << cron;
    };
    for (const char* cron :
         {"", "every day", "@daily", "@Hourly", "@never", "0 9 * *", "0 9 * * * 30", "0 9 * * * * *",
          " 0  9 L * MON-fri ", "0 9 15-L * *", "0 9 * * fri-sun", "0 9 * * mon#2,L5", "0 9 * * mon#6"})
        expect_same(cron);

    // The fixed seed lets a failing expression turn up again in the next run.
    std::mt19937 random(7);
    const auto one_of = [&](const auto& all) { return std::string(all[random() % std::size(all)]); };
    const char* const PLACES[]{"1",  "2",  "5",   "7",   "12",  "23",  "24", "31",
                               "59", "60", "jan", "dec", "mon", "sat", "x"};
    const char* const STEPS[]{"", "", "", "/2", "/15", "/0", "/x"};
    int valid = 0;
    for (int i = 0; i < 20'000; ++i) {
        std::string cron;
        for (int field = 0; field < 5; ++field) {
            // About two fields in three become a star; otherwise few expressions would have five
            // valid fields at once.
            const bool is_plain = random() % 3 > 0;
            cron += (is_plain            ? "*"
                     : random() % 2 == 0 ? one_of(PLACES) + "-" + one_of(PLACES) + one_of(STEPS)
                                         : one_of(PLACES) + "," + one_of(PLACES) + one_of(STEPS)) +
                    " ";
        }
        expect_same(cron);
        valid += is_valid_cron(cron);
    }
    // Without enough valid expressions the comparison would mostly show that both sides refuse
    // nonsense.
    EXPECT_GT(valid, 1'000);
}

}
