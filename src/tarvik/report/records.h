#pragma once

#include "tarvik/record/record.h"

#include <memory>

// What a run tells people about itself.
namespace tarvik {

#define TARVIK_LOG_STATUSES(X) X(INACTIVE, 0) X(SUCCESS, 10) X(INFO, 20) X(WARNING, 30) X(ERROR, 40)
TARVIK_ENUMERATION(LogStatus, TARVIK_LOG_STATUSES)

std::string default_title(LogStatus status); // in the language of the process

struct LogEntry
{
    LogStatus status = LogStatus::SUCCESS;
    std::optional<std::string> status_text; // reading fills in the default title
    std::string message;                    // Markdown, as are the sub-messages
    std::vector<std::string> sub_messages;
    DateTime timestamp = DateTime::now_utc();

    LogEntry& add_sub_message(std::string message);
    LogEntry& add_sub_message(const std::vector<std::string>& messages);

    std::string html_message() const;
    std::vector<std::string> html_sub_messages() const;

    static const RecordType& record_type();
};

struct ReportSection
{
    std::string title;
    std::optional<std::string> sub_title;
    // Shared with who added them and may still add to them.
    std::vector<std::shared_ptr<LogEntry>> log_entries;

    bool is_empty() const { return log_entries.empty(); }

    static const RecordType& record_type();
};

struct PerformanceSubMetric
{
    std::string name;
    std::variant<std::int64_t, double> value;

    static const RecordType& record_type();
};

struct PerformanceMetrics
{
    double success_rate = 0; // from 0 to 1
    std::int64_t total_runs = 0;
    Duration total_duration{};
    std::vector<PerformanceSubMetric> sub_metrics;
    std::string metrics_period;

    static const RecordType& record_type();
};

struct NotificationMetrics // how many entries of each status a run had
{
    int inactive = 0, success = 0, info = 0, warning = 0, error = 0;

    static const RecordType& record_type();
};

}
