#include "tarvik/runner/only_looking.h"

#include <utility>

namespace tarvik {

namespace {

thread_local bool is_only_looking = false;

}

OnlyLooking::OnlyLooking() : former_(std::exchange(is_only_looking, true)) {}

OnlyLooking::~OnlyLooking()
{
    is_only_looking = former_;
}

bool OnlyLooking::is_so()
{
    return is_only_looking;
}

}
