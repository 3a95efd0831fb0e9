#pragma once

#include "tarvik/logging/context.h"

#include <filesystem>
#include <memory>
#include <string>

namespace tarvik {

// Keeps the last moments before a failure: the newest lines and pictures of the log, and what happened.
class ErrorHandler
{
public:
    explicit ErrorHandler(std::shared_ptr<LoggingContext> logging_context)
        : logging_context_(std::move(logging_context))
    {
    }

    std::filesystem::path main_folder() const; // throws RuntimeError without a log
    // Writes a folder below the main one, with the trace behind the lines. Without a log it does nothing.
    void collect(const std::string& trace = {}) const;

private:
    const std::shared_ptr<LoggingContext> logging_context_;
};

}
