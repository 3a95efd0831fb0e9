#pragma once

#include "tarvik/base/patience.h"
#include "tarvik/base/sleep.h"

#include <algorithm>
#include <cmath>
#include <exception>
#include <functional>
#include <optional>

namespace tarvik {

struct FailedAttempt
{
    int number; // from 1
    const std::exception& error;
    std::optional<double> wait; // seconds until the next attempt; nothing = that was the last one
};

struct RetryPolicy
{
    int attempts = 10;                      // in all
    std::function<double(int failed)> wait; // seconds after so many failed attempts; empty = at once
    std::function<bool(const std::exception&)> again; // which failures may pass; empty = all
    std::function<void(const FailedAttempt&)> on_failure;
};

// 1, 2, 4, 8... seconds, kept between the bounds.
inline std::function<double(int)> doubling_wait(double least, double most)
{
    return [=](int failed) { return std::clamp(std::exp2(failed - 1), least, most); };
}

// Calls `attempt` until it returns, and returns what it returned. The last failure passes unchanged.
template <class Attempt>
auto retry(const RetryPolicy& policy, Attempt&& attempt)
{
    for (int number = 1;; ++number) {
        double wait = 0;
        try {
            return attempt();
        } catch (const std::exception& error) {
            if (policy.again && !policy.again(error))
                throw;
            bool last = number >= policy.attempts;
            if (!last && policy.wait)
                wait = policy.wait(number);
            last = last || !Patience::allows(wait);
            if (policy.on_failure)
                policy.on_failure({number, error, last ? std::nullopt : std::optional(wait)});
            if (last)
                throw;
        }
        if (wait > 0)
            tarvik_sleep(wait);
    }
}

}
