#include "tarvik/report/run_report.h"

#include "tarvik/base/files.h"
#include "tarvik/base/host.h"
#include "tarvik/base/resources.h"
#include "tarvik/base/version.h"
#include "tarvik/record/record.h"
#include "tarvik/run/localization.h"
#include "tarvik/run/metrics_names.h"
#include "tarvik/run/scenario_run.h"
#include "tarvik/text/template.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace tarvik {

namespace {

std::int64_t whole_seconds(const Value& duration)
{
    return std::chrono::duration_cast<std::chrono::seconds>(*duration.get_if<Duration>()).count();
}

Value format_duration(const Value& duration)
{
    std::int64_t seconds = whole_seconds(duration);
    return fmt::format("{}h {}m", seconds / 3600, seconds % 3600 / 60);
}

Value format_seconds(const Value& duration) // what the hours and minutes leave out
{
    return fmt::format("{}s", whole_seconds(duration) % 60);
}

Value format_numbers(const Value& number)
{
    double size = std::abs(number.as_number());
    if (size >= 1e6)
        return fmt::format("{:.1f}M", number.as_number() / 1e6);
    if (size >= 1e3)
        return fmt::format("{:.1f}k", number.as_number() / 1e3);
    return printed(number);
}

Value format_percent(const Value& share)
{
    return fmt::format("{:.0f} %", share.as_number() * 100);
}

Value format_moment(const Value& time)
{
    return format_time(*time.get_if<DateTime>(), "%Y-%m-%d %H:%M:%S");
}

// What people read about a number of the statistics; nothing for a name that nobody counts.
std::optional<PerformanceSubMetric> sub_metric(const MetricsStorage& metrics, const std::string& name)
{
    std::string title;
    Value fields = to_value(metrics);
    Value value = fields[name];
    if (!value.is_null() && name != "additional_metrics") {
        const auto translations = MetricsNamesTranslation::items();
        const std::string* translated = translations.find(name);
        title = translated ? *translated : "Invalid Name - please report this error!";
    } else if (auto all = metrics.additional_metrics.all(); auto* own = all.find(name)) {
        title = own->step_metric.display_name.value_or(own->step_metric.name);
        value = own->metric_output();
    } else {
        return {};
    }
    if (value.is(Value::Kind::integer))
        return PerformanceSubMetric{title, value.as_integer()};
    return PerformanceSubMetric{title, value.as_number()};
}

}

ReportStatus RunReport::overall_status() const
{
    std::size_t entries = 0, errors = 0, warnings = 0;
    for (const ReportSection& section : sections)
        for (const auto& entry : section.log_entries) {
            ++entries;
            errors += entry->status == LogStatus::ERROR;
            warnings += entry->status == LogStatus::WARNING;
        }
    if (errors > 0)
        return errors == entries ? ReportStatus::ERROR : ReportStatus::WARNING;
    return warnings > 0 ? ReportStatus::WARNING : ReportStatus::SUCCESS;
}

bool RunReport::is_empty() const
{
    return std::ranges::all_of(sections, &ReportSection::is_empty);
}

// clang-format off
const RecordType& RunReport::record_type()
{
    static const RecordType type = RecordBuilder<RunReport>("RunReport")
        .field("scenario_name", &RunReport::scenario_name).required().length(1)
        .field("scenario_run_id", &RunReport::scenario_run_id).required()
        .fields(TARVIK_MEMBERS(RunReport, start_time, end_time)).required().check(record_rules::has_time_zone)
        .fields(TARVIK_MEMBERS(RunReport, performance_metrics, sections))
        .computed("duration", [](const RunReport& report) { return Value(report.duration()); })
        .computed("overall_status", [](const RunReport& report) { return enum_value(report.overall_status()); });
    return type;
}
// clang-format on

std::string load_html_template(const std::filesystem::path& file_path)
{
    if (!std::filesystem::exists(file_path))
        throw FileNotFoundError("Email template not found at '" + file_path.string() + "'");
    if (file_path.extension() != ".html")
        throw NameError("Invalid extension of the template file");
    return read_file(file_path);
}

std::string generate_html_report(const RunReport& report)
{
    static const Template page(load_html_template(resource_folder() / "templates" / "report.html"));
    static const TemplateTools tools{{{"format_duration", format_duration},
                                      {"format_seconds", format_seconds},
                                      {"format_numbers", format_numbers},
                                      {"format_percent", format_percent},
                                      {"format_moment", format_moment}},
                                     [](const std::string& id) { return gettext(id); }};
    ValueMap values = to_value(report).as_map();
    values["core_version"] = VERSION;
    values["overall_status"] =
        AnyMember{&enum_type(ReportStatus{}), static_cast<int>(report.overall_status())};
    for (Value& section : values["sections"].as_list())
        for (Value& entry : section.as_map()["log_entries"].as_list())
            entry.as_map()["status"] =
                AnyMember{&enum_type(LogStatus{}), position_of(enum_type(LogStatus{}), entry["status"])};
    return page.render(values, tools);
}

PerformanceMetrics create_performance_metrics(const ScenarioRunStats& statistics,
                                              const std::vector<std::string>& metric_names)
{
    PerformanceMetrics performance;
    performance.success_rate = statistics.success_rate();
    performance.total_runs = static_cast<std::int64_t>(statistics.runs.size());
    performance.total_duration = statistics.duration();
    if (statistics.date_to)
        performance.metrics_period = format_time(*statistics.date_to, "%m/%Y");
    const MetricsStorage metrics = statistics.metrics();
    for (const std::string& name : metric_names) {
        if (auto found = sub_metric(metrics, name))
            performance.sub_metrics.push_back(std::move(*found));
        else
            warn("Metric '" + name + "' not found in metrics storage");
    }
    return performance;
}

}
