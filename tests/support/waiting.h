#pragma once

#include "tarvik/base/sleep.h"

#include <functional>

namespace tarvik {

// Whether it does. A busy machine may take long; only what never happens reaches the limit.
inline bool comes_true(const std::function<bool()>& condition)
{
    for (double end = monotonic_time() + 60; !condition(); tarvik_sleep(0.01))
        if (monotonic_time() > end)
            return false;
    return true;
}

}
