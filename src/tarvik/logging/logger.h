#pragma once

#include "tarvik/base/date_time.h"
#include "tarvik/record/value.h"

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <source_location>
#include <string>
#include <string_view>
#include <vector>

namespace tarvik {

namespace logging {
class Image; // a screenshot with what is drawn on it
}

namespace log_level {
constexpr int VERBOSE = 5, DEBUG = 10, INFO = 20, WARNING = 30, ERROR = 40, CRITICAL = 50;
}

struct SourceLine
{
    SourceLine() = default;
    SourceLine(const std::source_location& here)
        : file(here.file_name()), function(here.function_name()), number(static_cast<int>(here.line()))
    {
    }

    std::string file, function;
    int number = 0;
};

struct LogRecord
{
    std::string name; // of the logger
    int level = log_level::INFO;
    std::string message;
    DateTime created = DateTime::now_utc();
    SourceLine where;                    // the log call
    std::string exception_text;          // the trace of an error, where one was logged
    std::optional<std::string> robot_id; // of records that came through a TarvikLoggerAdapter
    std::string step_name, step_id, step_run_id;
    std::shared_ptr<const logging::Image> image;
    ValueMap extra; // what else the caller attached
};

class LogHandler
{
public:
    using Filter = std::function<bool(const LogRecord&)>;

    virtual ~LogHandler() = default;

    // Passes the record on when level and filters allow; one record at a time. Never throws.
    void handle(const LogRecord& record);
    void close(); // records that still arrive are dropped

    void set_level(int level) { level_ = level; }
    int level() const { return level_; }
    void add_filter(Filter filter) { filters_.push_back(std::move(filter)); } // before a logger has it

protected:
    enum class Locks
    {
        here,
        itself, // whatever it passes records to, which may log while it holds a lock of its own
    };
    explicit LogHandler(Locks locks = Locks::here) : locks_(locks) {}

    virtual void emit(const LogRecord& record) = 0; // may throw; the failure is reported on standard error
    virtual void release() {}                       // what the handler holds open; runs once

private:
    std::unique_lock<std::recursive_mutex> lock();

    const Locks locks_;
    std::recursive_mutex mutex_;
    std::atomic<bool> closed_ = false;
    std::atomic<int> level_ = 0;
    std::vector<Filter> filters_;
};

// One logger of the tree. "tarvik.core" is a child of "tarvik"; a record climbs to the handlers of all its
// parents. Loggers live as long as the process.
class Logger
{
public:
    const std::string& name() const { return name_; }

    using Where = std::source_location;
    void log(int level, std::string message, Where where = Where::current());
    void verbose(std::string message, Where where = Where::current())
    {
        log(log_level::VERBOSE, std::move(message), where);
    }
    void debug(std::string message, Where where = Where::current())
    {
        log(log_level::DEBUG, std::move(message), where);
    }
    void info(std::string message, Where where = Where::current())
    {
        log(log_level::INFO, std::move(message), where);
    }
    void warning(std::string message, Where where = Where::current())
    {
        log(log_level::WARNING, std::move(message), where);
    }
    void error(std::string message, Where where = Where::current())
    {
        log(log_level::ERROR, std::move(message), where);
    }
    void critical(std::string message, Where where = Where::current())
    {
        log(log_level::CRITICAL, std::move(message), where);
    }
    void exception(std::string message, const std::exception& thrown,
                   Where where = Where::current()); // an error with its trace
    void log(LogRecord record);                     // fills in the name
    void handle(LogRecord record);                  // one that somebody else found worth logging

    bool is_enabled_for(int level) const; // ask before building an expensive message
    int effective_level() const;          // its own, else that of the nearest parent that has one
    int chosen_level() const;             // the same; 0 when none of them has one
    int level() const { return level_; }  // its own; 0 = as the parent
    void set_level(int level) { level_ = level; }

    void add_handler(std::shared_ptr<LogHandler> handler);
    void remove_handler(const LogHandler* handler);
    std::vector<std::shared_ptr<LogHandler>> handlers() const;
    bool has_handlers() const; // its own or, where its records climb, its parents'

    bool is_disabled() const { return disabled || silences_ > 0; }
    std::atomic<bool> disabled = false; // drops every record
    std::atomic<bool> propagate = true; // records climb to the parents' handlers

private:
    friend class DisabledLogger;
    friend Logger& logger_named(std::string_view name);
    Logger(std::string name, Logger* parent) : name_(std::move(name)), parent_(parent) {}

    const std::string name_;
    Logger* const parent_;
    std::atomic<int> level_ = 0;
    std::atomic<int> silences_ = 0; // the DisabledLoggers that live
    mutable std::mutex mutex_;
    std::vector<std::shared_ptr<LogHandler>> handlers_;
};

// The logger with exactly this name; the empty name is the root above "tarvik".
Logger& logger_named(std::string_view name);

// A logger of the "tarvik" tree: get_logger("scenario") is "tarvik.scenario"; without a name "tarvik" itself.
Logger& get_logger(std::string_view name = {});

// Runs on every record before any handler sees it; the run context fills in the current step here.
void set_record_context(std::function<void(LogRecord&)> fill);

// "ValueError: what happened", the trace of an error record.
std::string exception_text(const std::exception& thrown);

std::string level_name(int level);       // "INFO", "VERBOSE", "Level 7"
int level_number(std::string_view name); // in any case; throws ValueError for an unknown name

// Silences a logger for as long as the object lives, or another one that several threads may have made.
class [[nodiscard]] DisabledLogger
{
public:
    explicit DisabledLogger(Logger& logger) : logger_(logger) { ++logger_.silences_; }
    ~DisabledLogger() { --logger_.silences_; }
    DisabledLogger(const DisabledLogger&) = delete;
    DisabledLogger& operator=(const DisabledLogger&) = delete;

private:
    Logger& logger_;
};

inline DisabledLogger disable_logger(std::string_view name)
{
    return DisabledLogger(get_logger(name));
}

}
