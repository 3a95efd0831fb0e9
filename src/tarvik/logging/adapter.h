#pragma once

#include "tarvik/logging/log_data.h"
#include "tarvik/logging/logger.h"

#include <memory>
#include <source_location>
#include <string>

namespace tarvik {

class Screen;

// What a log call shows: a screen, or one with drawings on it. Pixels are shared, never copied.
class LogImage
{
public:
    LogImage() = default;
    LogImage(const Screen& screen);
    LogImage(const logging::Image& image);
    LogImage(std::shared_ptr<const logging::Image> image) : image_(std::move(image)) {}

    const std::shared_ptr<const logging::Image>& shared() const { return image_; }

private:
    std::shared_ptr<const logging::Image> image_;
};

// What may travel with a message:  logger.info("-> click", {.image = image, .data = boxes});
struct LogExtras
{
    LogImage image;
    LogData data;
};

// The logger of a robot, its actions and services: stamps every record with the robot's id.
class TarvikLoggerAdapter
{
public:
    TarvikLoggerAdapter(Logger& logger, std::string robot_id = {})
        : logger_(&logger), robot_id_(std::move(robot_id))
    {
    }

    TarvikLoggerAdapter& attach_robot_id(std::string robot_id);
    const std::string& robot_id() const { return robot_id_; }
    Logger& logger() const { return *logger_; }
    bool is_enabled_for(int level) const { return logger_->is_enabled_for(level); }

    using Where = std::source_location;
    void log(int level, std::string message, const LogExtras& with = {},
             Where where = Where::current()) const;
    void debug(std::string message, const LogExtras& with = {}, Where where = Where::current()) const;
    void info(std::string message, const LogExtras& with = {}, Where where = Where::current()) const;
    void warning(std::string message, const LogExtras& with = {}, Where where = Where::current()) const;
    void error(std::string message, const LogExtras& with = {}, Where where = Where::current()) const;
    void critical(std::string message, const LogExtras& with = {}, Where where = Where::current()) const;
    // An error record that carries what was thrown.
    void exception(std::string message, const std::exception& thrown, const LogExtras& with = {},
                   Where where = Where::current()) const;

private:
    void log(LogRecord record, const LogExtras& with) const;

    Logger* logger_;
    std::string robot_id_;
};

// While one lives, this thread logs no pictures: a secret is readable on the screen.
class WithoutLogImages
{
public:
    WithoutLogImages();
    ~WithoutLogImages();
    WithoutLogImages(const WithoutLogImages&) = delete;
    WithoutLogImages& operator=(const WithoutLogImages&) = delete;
};

// An adapter over get_logger(name).
TarvikLoggerAdapter get_logger_advanced(std::string_view name, std::string robot_id = {});

}
