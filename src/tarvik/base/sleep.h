#pragma once

#include <functional>

namespace tarvik {

using SleepFunction = std::function<void(double seconds)>;

// The one sleep of the runtime. A host installs an interruptible sleep in the thread's slot; tests install
// one that only notes the seconds.
void tarvik_sleep(double seconds);

// The calling thread's slot. Code that hands work to another thread carries the function along.
SleepFunction sleep_function();
SleepFunction exchange_sleep_function(SleepFunction sleep); // gives the former one; empty = the ordinary sleep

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
