#pragma once

#include <functional>
#include <string>
#include <vector>

namespace tarvik {

// Waits while all conditions hold, and returns as soon as one does not. Looks every half second; throws a
// TimeoutError with the given text when they still hold after `max_timeout` seconds.
void wait_for_conditions(const std::vector<std::function<bool()>>& conditions, double max_timeout,
                         const std::string& exception_text);

}
