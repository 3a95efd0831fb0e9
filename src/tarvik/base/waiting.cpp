/*
 * Polls conditions through the thread's replaceable clock and sleep.
 */
#include "tarvik/base/waiting.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/sleep.h"

#include <algorithm>

namespace tarvik {

void wait_for_conditions(const std::vector<std::function<bool()>>& conditions, double max_timeout,
                         const std::string& exception_text)
{
    double start = monotonic_time();
    // Without conditions this counts as true and runs into the time-out.
    while (std::ranges::all_of(conditions, [](const auto& holds) { return holds(); })) {
        // Checked after the conditions, so they are asked at least once.
        if (monotonic_time() - start > max_timeout)
            throw TimeoutError(exception_text);
        tarvik_sleep(0.5);
    }
}

}
