#pragma once

#include "tarvik/base/sleep.h"

#include <chrono>

namespace tarvik {

// In the thread that made it the clock runs faster, so that the long limits of waits come soon.
class FastTime
{
public:
    explicit FastTime(double speed)
        : former_(exchange_clock_function([speed, start = monotonic_time()] {
              std::chrono::duration<double> now = std::chrono::steady_clock::now().time_since_epoch();
              return start + (now.count() - start) * speed;
          }))
    {
    }
    ~FastTime() { exchange_clock_function(std::move(former_)); }
    FastTime(const FastTime&) = delete;
    FastTime& operator=(const FastTime&) = delete;

private:
    ClockFunction former_;
};

}
