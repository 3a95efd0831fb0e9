/*
 * Sends each sleep and each clock reading through a function that the calling thread can replace,
 * with the host's sleep and the steady clock as fallbacks. Each exchange hands back the former
 * function, so that the caller can restore it later.
 */
#include "tarvik/base/sleep.h"

#include "tarvik/base/host.h"

#include <chrono>
#include <utility>

namespace tarvik {

namespace {

thread_local SleepFunction slot;
thread_local ClockFunction clock_slot;

}

void tarvik_sleep(double seconds)
{
    if (slot) {
        SleepFunction sleep = slot; // the slot may change while it sleeps
        sleep(seconds);
    } else {
        host().sleep(seconds);
    }
}

SleepFunction exchange_sleep_function(SleepFunction sleep)
{
    return std::exchange(slot, std::move(sleep));
}

double monotonic_time()
{
    if (clock_slot)
        return clock_slot();
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

ClockFunction exchange_clock_function(ClockFunction clock)
{
    return std::exchange(clock_slot, std::move(clock));
}

}
