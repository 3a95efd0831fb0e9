/*
 * Keeps for each thread the moment when its time ends. Nested limits save the outer moment and
 * restore it, so they must end in reverse order.
 */
#include "tarvik/base/time_limit.h"

#include "tarvik/base/sleep.h"

#include <algorithm>

namespace tarvik {

namespace {

thread_local std::optional<double> end_of_time;

}

TimeLimit::TimeLimit(double seconds) : outer_(end_of_time)
{
    double end = monotonic_time() + seconds;
    // Ten seconds inside a limit with three left remain three.
    end_of_time = std::min(end, outer_.value_or(end));
}

TimeLimit::~TimeLimit()
{
    end_of_time = outer_;
}

std::optional<double> TimeLimit::left()
{
    if (!end_of_time)
        return {};
    return std::max(*end_of_time - monotonic_time(), 0.0);
}

}
