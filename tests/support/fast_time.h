#pragma once

#include "tarvik/base/sleep.h"

#include <chrono>

namespace tarvik {

// In the thread that made it the clock runs faster, so that the long limits of waits come soon. Afterwards it
// goes on from there: no such clock ever goes back.
class FastTime
{
public:
    explicit FastTime(double speed) { run(speed); }
    ~FastTime() { run(1); }
    FastTime(const FastTime&) = delete;
    FastTime& operator=(const FastTime&) = delete;

private:
    static double real_time()
    {
        return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
    }
    static void run(double speed)
    {
        exchange_clock_function([speed, start = monotonic_time(), begin = real_time()] {
            return start + (real_time() - begin) * speed;
        });
    }
};

}
