#include "tarvik/base/patience.h"

#include <utility>

namespace tarvik {

namespace {

thread_local std::optional<double> left; // nothing: as long as it takes

}

Patience::Patience(double seconds) : former_(std::exchange(left, seconds)) {}

Patience::~Patience()
{
    left = former_;
}

bool Patience::allows(double seconds)
{
    if (left && seconds > *left)
        return false;
    if (left)
        *left -= seconds;
    return true;
}

}
