#pragma once

#include "tarvik/logging/adapter.h"

#include <atomic>
#include <mutex>
#include <optional>
#include <string>

namespace tarvik {

// Base of everything that serves one robot: a logger that stamps the robot's id, and a close.
class BaseService
{
public:
    // The logger is tarvik.core.<tag>.<name of the concrete class>.
    BaseService(std::string logger_tag, std::string robot_id)
        : logger_tag_(std::move(logger_tag)), robot_id_(std::move(robot_id))
    {
    }
    virtual ~BaseService() = default;
    BaseService(const BaseService&) = delete;
    BaseService& operator=(const BaseService&) = delete;

    const std::string& robot_id() const { return robot_id_; }
    virtual void close() {}

protected:
    const TarvikLoggerAdapter& logger() const;

private:
    const std::string logger_tag_;
    const std::string robot_id_;
    mutable std::once_flag named_;
    mutable std::optional<TarvikLoggerAdapter> logger_; // made on first use, when the concrete class is known
};

// Numbers the uploads of one robot: 0, 1, 2...
class UploadCounter
{
public:
    int count() { return next_++; }

private:
    std::atomic<int> next_ = 0;
};

}
