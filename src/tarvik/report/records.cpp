/*
 * Describes the entries, sections and metrics of a report as records, with the rules their fields
 * must meet when they are read. Each description is built at the first call of its record_type and
 * shared from then on. An entry keeps its texts as Markdown and converts them to HTML on request,
 * which is also how the computed fields of its record get their values.
 */
#include "tarvik/report/records.h"

#include "tarvik/base/text.h"
#include "tarvik/report/markdown.h"
#include "tarvik/run/localization.h"

#include <algorithm>

namespace tarvik {

std::string default_title(LogStatus status)
{
    // The key of the translation comes from the member's name in lower case, so a new status needs
    // a text under its own key.
    return gettext("report.log_status." + ascii_lower(member_name(status)));
}

// Returns the entry itself, so that calls can be chained.
LogEntry& LogEntry::add_sub_message(std::string message)
{
    sub_messages.push_back(std::move(message));
    return *this;
}

LogEntry& LogEntry::add_sub_message(const std::vector<std::string>& messages)
{
    sub_messages.insert(sub_messages.end(), messages.begin(), messages.end());
    return *this;
}

std::string LogEntry::html_message() const
{
    return convert_markdown_to_safe_html(message);
}

std::vector<std::string> LogEntry::html_sub_messages() const
{
    std::vector<std::string> html;
    // Keeps order and number: the HTML at a position belongs to the sub-message at the same
    // position.
    std::ranges::transform(sub_messages, std::back_inserter(html), convert_markdown_to_safe_html);
    return html;
}

// clang-format off
const RecordType& LogEntry::record_type()
{
    static const RecordType type = RecordBuilder<LogEntry>("LogEntry")
        .field("status", &LogEntry::status).required()
        .field("status_text", &LogEntry::status_text)
        .field("message", &LogEntry::message).required()
        .field("sub_messages", &LogEntry::sub_messages)
        .field("timestamp", &LogEntry::timestamp)
            .check(record_rules::has_time_zone).written_as(record_rules::utc_as_z)
        .computed("html_message", [](const LogEntry& entry) { return Value(entry.html_message()); })
        .computed("html_sub_messages", [](const LogEntry& entry) {
            // Needs a name because both iterators must come from the same vector; two calls would
            // give two.
            auto html = entry.html_sub_messages();
            return Value(ValueList(html.begin(), html.end()));
        })
        .after([](LogEntry& entry, Problems&) {
            // Runs once the fields are read, since the default depends on the status. A title that
            // was given stays.
            if (!entry.status_text)
                entry.status_text = default_title(entry.status);
        });
    return type;
}

const RecordType& ReportSection::record_type()
{
    // ReportBuilder::create_section reads a section from its title alone to apply these rules, so
    // a further required field would make it fail.
    static const RecordType type = RecordBuilder<ReportSection>("ReportSection")
        .field("title", &ReportSection::title).required().length(1)
        .fields(TARVIK_MEMBERS(ReportSection, sub_title, log_entries));
    return type;
}

const RecordType& PerformanceSubMetric::record_type()
{
    static const RecordType type = RecordBuilder<PerformanceSubMetric>("PerformanceSubMetric")
        .fields(TARVIK_MEMBERS(PerformanceSubMetric, name, value)).required();
    return type;
}

const RecordType& PerformanceMetrics::record_type()
{
    // The rate is a fraction: 95 percent is 0.95, and 95 is out of range.
    static const RecordType type = RecordBuilder<PerformanceMetrics>("PerformanceMetrics")
        .field("success_rate", &PerformanceMetrics::success_rate).min(0).max(1)
        .field("total_runs", &PerformanceMetrics::total_runs).min(0)
        .fields(TARVIK_MEMBERS(PerformanceMetrics, total_duration, sub_metrics, metrics_period));
    return type;
}
// clang-format on

TARVIK_PLAIN_RECORD(NotificationMetrics, inactive, success, info, warning, error)

}
