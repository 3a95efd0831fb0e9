/*
 * Provides one shared logger that prints times, levels and messages to standard output from INFO
 * upwards, with a filter that silences it while the logger of get_logger() has handlers.
 */
#include "tarvik/logging/simple_logger.h"

#include "tarvik/logging/handlers.h"

#include <iostream>

namespace tarvik {

namespace {

std::shared_ptr<LogHandler> console()
{
    constexpr std::array FIELDS = {"%(asctime)s", "%(levelname)7s", "%(message)s"};
    auto offset = DateTime::now_local().utc_offset().value_or(std::chrono::seconds(0));
    logging::TimezoneFormatter times(offset, "%Y-%m-%d %H:%M:%S");
    auto handler = std::make_shared<logging::StreamHandler>(
        std::cout, logging::PreFormatter(FIELDS, logging::FORMATTER_SEPARATOR, times));
    // The handlers of an open log get these records too, and print them.
    handler->add_filter([](const LogRecord&) { return get_logger().handlers().empty(); });
    return handler;
}

}

Logger& get_simple_logger()
{
    // The static initializer runs once, even with several threads, so the console handler is not
    // added twice.
    static Logger& logger = [&]() -> Logger& {
        Logger& made = get_logger("simple");
        made.set_level(log_level::INFO);
        made.add_handler(console());
        return made;
    }();
    return logger;
}

}
