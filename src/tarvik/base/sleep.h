#pragma once

#include <functional>

namespace tarvik {

using SleepFunction = std::function<void(double seconds)>;

// The one sleep of the runtime. A host installs an interruptible sleep in the thread's slot; tests install
// one that only notes the seconds. What works long without a pause sleeps 0 seconds now and then, so that a
// run can be stopped there too.
void tarvik_sleep(double seconds);

// The calling thread's slot.
SleepFunction exchange_sleep_function(SleepFunction sleep); // gives the former one; empty = the host's sleep

// Seconds on a clock that never goes back. Everything that waits measures its time-out with it, so that a
// test whose sleeps take no time can move the clock instead (tests/support/fake_time.h).
double monotonic_time();

// The calling thread's clock, as with the sleep; empty = the machine's.
using ClockFunction = std::function<double()>;
ClockFunction exchange_clock_function(ClockFunction clock);

class ScopedSleep
{
public:
    explicit ScopedSleep(SleepFunction sleep) : former_(exchange_sleep_function(std::move(sleep))) {}
    ~ScopedSleep() { exchange_sleep_function(std::move(former_)); }
    ScopedSleep(const ScopedSleep&) = delete;
    ScopedSleep& operator=(const ScopedSleep&) = delete;

private:
    SleepFunction former_;
};

}
