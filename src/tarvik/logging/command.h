#pragma once

#include "tarvik/base/errors.h"
#include "tarvik/logging/adapter.h"

#include <functional>

namespace tarvik {

// Logs the start and end of a command of the named class, whose name also leads a failed assertion's message.
template <class Command>
auto command_wrapper(const TarvikLoggerAdapter& logger, const std::string& class_name, Command&& command)
{
    logger.debug("[COMMAND] [start] " + class_name);
    auto finished = [&] { logger.debug("[COMMAND] [finished] " + class_name); };
    try {
        if constexpr (std::is_void_v<std::invoke_result_t<Command>>) {
            std::invoke(std::forward<Command>(command));
            finished();
        } else {
            auto result = std::invoke(std::forward<Command>(command));
            finished();
            return result;
        }
    } catch (AssertionError& error) {
        error.set_message(class_name + ": " + error.message());
        throw;
    }
}

}
