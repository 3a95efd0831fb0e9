#pragma once

#include "tarvik/report/records.h"

#include <filesystem>

namespace tarvik {

struct ScenarioRunStats;

#define TARVIK_REPORT_STATUSES(X) X(SUCCESS, 1) X(WARNING, 2) X(ERROR, 3)
TARVIK_ENUMERATION(ReportStatus, TARVIK_REPORT_STATUSES)

// The finished report of one run, as people get it.
struct RunReport
{
    std::string scenario_name;
    std::string scenario_run_id;
    DateTime start_time, end_time;
    std::optional<PerformanceMetrics> performance_metrics;
    std::vector<ReportSection> sections;

    Duration duration() const { return end_time - start_time; }
    ReportStatus overall_status() const; // an error among other entries is a warning
    bool is_empty() const;

    static const RecordType& record_type();
};

// A page that stands alone: no scripts, nothing loaded from elsewhere.
std::string generate_html_report(const RunReport& report);

// The text of a page template. Throws FileNotFoundError, and NameError where the name does not end in
// ".html".
std::string load_html_template(const std::filesystem::path& file_path);

// The names are those of MetricsNames or of metrics that the scenario's own steps count. An unknown one is
// left out with a warning.
PerformanceMetrics create_performance_metrics(const ScenarioRunStats& statistics,
                                              const std::vector<std::string>& metric_names);

}
