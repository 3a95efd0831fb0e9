/*
 * Keeps one deadline per thread; each Patience replaces it and its destructor restores the former,
 * so they must nest.
 */
#include "tarvik/base/patience.h"

#include "tarvik/base/sleep.h"

#include <utility>

namespace tarvik {

namespace {

thread_local std::optional<double> end; // nothing: as long as it takes

}

Patience::Patience(double seconds) : former_(std::exchange(end, monotonic_time() + seconds)) {}

Patience::~Patience()
{
    end = former_;
}

bool Patience::allows(double seconds)
{
    // With 3 seconds left, 2 are allowed and 4 are not.
    return !end || monotonic_time() + seconds <= *end;
}

}
