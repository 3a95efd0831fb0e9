#include "tarvik/robot/search_failure.h"

#include <fmt/format.h>

namespace tarvik {

void log_search_failure(const TarvikLoggerAdapter& logger, const std::string& operation,
                        const SearchObjectError& failure)
{
    logger.info(fmt::format("[result] {} failed: {}", operation, failure.message()),
                {.image = failure.screen()});
}

}
