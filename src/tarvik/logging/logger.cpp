#include "tarvik/logging/logger.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"
#include "tarvik/logging/shown_secrets.h"

#include <algorithm>
#include <iostream>
#include <map>
#include <utility>

namespace tarvik {

namespace {

struct Level
{
    int number;
    std::string_view name;
};

constexpr Level LEVELS[] = {
    {log_level::VERBOSE, "VERBOSE"},
    {log_level::DEBUG, "DEBUG"},
    {log_level::INFO, "INFO"},
    {log_level::WARNING, "WARNING"},
    {log_level::ERROR, "ERROR"},
    {log_level::CRITICAL, "CRITICAL"},
    // Second names, and the one that leaves the choice to the parent:
    {log_level::WARNING, "WARN"},
    {log_level::CRITICAL, "FATAL"},
    {0, "NOTSET"},
};

struct Tree
{
    std::mutex mutex;
    std::map<std::string, std::unique_ptr<Logger>, std::less<>> loggers;
    std::shared_ptr<const std::function<void(LogRecord&)>> fill;
};

Tree& tree()
{
    static auto* tree = new Tree; // loggers are used until the very end of the process
    return *tree;
}

// What goes wrong while something is logged must not harm the caller.
void report(const std::exception& error)
{
    std::cerr << "--- Logging error --- " << error.what() << std::endl;
}

}

std::unique_lock<std::recursive_mutex> LogHandler::lock()
{
    if (locks_ == Locks::itself)
        return {};
    return std::unique_lock(mutex_);
}

void LogHandler::handle(const LogRecord& record)
{
    if (record.level < level_)
        return;
    auto one_at_a_time = lock();
    if (closed_)
        return;
    try {
        if (std::ranges::all_of(filters_, [&](const Filter& passes) { return passes(record); }))
            emit(record);
    } catch (const std::exception& error) {
        report(error);
    }
}

void LogHandler::close()
{
    auto one_at_a_time = lock();
    if (!closed_.exchange(true))
        release();
}

void Logger::log(int level, std::string message, std::source_location where)
{
    if (!is_enabled_for(level))
        return;
    LogRecord record;
    record.level = level;
    record.message = std::move(message);
    record.where = where;
    log(std::move(record));
}

void Logger::exception(std::string message, const std::exception& thrown, Where where)
{
    log({.level = log_level::ERROR,
         .message = std::move(message),
         .where = where,
         .exception_text = exception_text(thrown)});
}

void Logger::log(LogRecord record)
{
    if (is_enabled_for(record.level))
        handle(std::move(record));
}

void Logger::handle(LogRecord record)
{
    record.name = name_;
    record.image = logging::without_secrets(std::move(record.image));
    std::shared_ptr<const std::function<void(LogRecord&)>> fill;
    {
        std::lock_guard lock(tree().mutex);
        fill = tree().fill;
    }
    try {
        if (fill)
            (*fill)(record);
    } catch (const std::exception& error) {
        report(error);
    }
    for (Logger* logger = this; logger; logger = logger->propagate ? logger->parent_ : nullptr)
        for (const auto& handler : logger->handlers())
            handler->handle(record);
    if (record.level < log_level::WARNING || has_handlers())
        return;
    std::string trouble = record.message + "\n"; // must be heard of also without a log
    if (!record.exception_text.empty())
        trouble += record.exception_text + "\n";
    std::cerr << trouble << std::flush;
}

bool Logger::has_handlers() const
{
    for (const Logger* logger = this; logger; logger = logger->propagate ? logger->parent_ : nullptr)
        if (!logger->handlers().empty())
            return true;
    return false;
}

bool Logger::is_enabled_for(int level) const
{
    return !is_disabled() && level >= effective_level();
}

int Logger::effective_level() const
{
    int chosen = chosen_level();
    return chosen ? chosen : log_level::WARNING;
}

int Logger::chosen_level() const
{
    for (const Logger* logger = this; logger; logger = logger->parent_)
        if (int level = logger->level_)
            return level;
    return 0;
}

void Logger::add_handler(std::shared_ptr<LogHandler> handler)
{
    std::lock_guard lock(mutex_);
    if (std::ranges::find(handlers_, handler) == handlers_.end())
        handlers_.push_back(std::move(handler));
}

void Logger::remove_handler(const LogHandler* handler)
{
    std::lock_guard lock(mutex_);
    std::erase_if(handlers_, [&](const auto& mine) { return mine.get() == handler; });
}

std::vector<std::shared_ptr<LogHandler>> Logger::handlers() const
{
    std::lock_guard lock(mutex_);
    return handlers_;
}

Logger& logger_named(std::string_view name)
{
    {
        std::lock_guard lock(tree().mutex);
        auto found = tree().loggers.find(name);
        if (found != tree().loggers.end())
            return *found->second;
    }
    auto dot = name.rfind('.');
    Logger* parent = name.empty() ? nullptr : &logger_named(dot == name.npos ? "" : name.substr(0, dot));
    std::lock_guard lock(tree().mutex);
    auto& logger = tree().loggers[std::string(name)];
    if (!logger)
        logger.reset(new Logger(std::string(name), parent));
    return *logger;
}

Logger& get_logger(std::string_view name)
{
    if (name.empty())
        return logger_named("tarvik");
    return logger_named(name.starts_with("tarvik.") ? std::string(name) : "tarvik." + std::string(name));
}

void set_record_context(std::function<void(LogRecord&)> fill)
{
    std::lock_guard lock(tree().mutex);
    tree().fill = std::make_shared<const std::function<void(LogRecord&)>>(std::move(fill));
}

std::string exception_text(const std::exception& thrown)
{
    auto* script = dynamic_cast<const ScriptError*>(&thrown);
    return script ? script->trace() : error_name(thrown) + ": " + thrown.what();
}

std::string level_name(int level)
{
    auto known = std::ranges::find(LEVELS, level, &Level::number);
    return known != std::end(LEVELS) ? std::string(known->name) : "Level " + std::to_string(level);
}

int level_number(std::string_view name)
{
    auto known = std::ranges::find(LEVELS, ascii_upper(std::string(name)), &Level::name);
    if (known == std::end(LEVELS))
        throw ValueError("Unknown level: '" + std::string(name) +
                         "'. Use VERBOSE, DEBUG, INFO, WARNING, ERROR or CRITICAL.");
    return known->number;
}

}
