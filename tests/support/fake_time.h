#pragma once

#include "tarvik/base/sleep.h"

#include <vector>

namespace tarvik {

// In the thread that made it, sleeps end at once, move the clock on and are noted.
class FakeTime
{
public:
    explicit FakeTime(double now = 1000) : now(now) {}

    double now;
    std::vector<double> slept;

private:
    struct Clock
    {
        explicit Clock(ClockFunction clock) : former(exchange_clock_function(std::move(clock))) {}
        ~Clock() { exchange_clock_function(std::move(former)); }
        ClockFunction former;
    };

    ScopedSleep sleep_{[this](double seconds) {
        slept.push_back(seconds);
        now += seconds;
    }};
    Clock clock_{[this] { return now; }};
};

}
