#pragma once

#include "tarvik/base/retry.h"

#include <functional>
#include <string_view>

namespace tarvik {

// For RetryPolicy::on_failure: tells each failed attempt and the wait behind it on DEBUG, to the logger
// below "tarvik" with this name.
std::function<void(const FailedAttempt&)> log_retries(std::string_view logger_name);

}
