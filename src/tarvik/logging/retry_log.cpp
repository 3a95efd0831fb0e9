#include "tarvik/logging/retry_log.h"

#include "tarvik/logging/logger.h"

#include <fmt/format.h>

namespace tarvik {

std::function<void(const FailedAttempt&)> log_retries(std::string_view logger_name)
{
    return [&logger = get_logger(logger_name)](const FailedAttempt& failed) {
        std::string next =
            failed.wait ? fmt::format("the next one follows in {} s", *failed.wait) : "it was the last one";
        logger.log({.level = log_level::DEBUG,
                    .message = fmt::format("Attempt {} failed, {}.", failed.number, next),
                    .exception_text = exception_text(failed.error)});
    };
}

}
