/*
 * Attaches a handler to a logger in the constructor and takes it off in the destructor, so a test
 * can look at the records that arrived in between.
 */
#pragma once

#include "tarvik/logging/logger.h"

#include <string>
#include <vector>

// Keeps what is logged below one logger for the life of a test.
class RecordingHandler
{
public:
    explicit RecordingHandler(tarvik::Logger& logger = tarvik::get_logger(),
                              int level = tarvik::log_level::DEBUG)
        : logger_(logger), handler_(std::make_shared<Handler>())
    {
        logger_.add_handler(handler_);
        logger_.set_level(level);
    }
    ~RecordingHandler()
    {
        logger_.remove_handler(handler_.get());
        // The level from before isn't kept: the logger ends at 0 whatever it had.
        logger_.set_level(0);
    }

    // A reference to the growing list itself, so a later log call can invalidate iterators and
    // references to its records.
    const std::vector<tarvik::LogRecord>& records() const { return handler_->records; }
    std::vector<std::string> messages() const
    {
        std::vector<std::string> messages;
        for (const auto& record : records())
            messages.push_back(record.message);
        return messages;
    }

private:
    struct Handler : tarvik::LogHandler
    {
        void emit(const tarvik::LogRecord& record) override { records.push_back(record); }
        std::vector<tarvik::LogRecord> records;
    };

    tarvik::Logger& logger_;
    // Shared because the logger gets it too, while removal goes by the bare pointer.
    std::shared_ptr<Handler> handler_;
};
