#pragma once

#include "tarvik/run/scenario_info.h"
#include "tarvik/run/step_run.h"

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace tarvik {

// What a finished run left in its statistics folder.
struct ScenarioRun
{
    ScenarioInfo scenario_info;
    std::optional<StepRun> step_run; // the root

    // Throws FileNotFoundError without "metrics.json", ValueError for content that does not fit.
    static ScenarioRun load_from_stats_folder(const std::filesystem::path& folder_path);
    static const RecordType& record_type();
};

// Many runs of one script, summed up.
struct ScenarioRunStats
{
    std::string name;
    std::vector<ScenarioRun> runs;
    std::optional<DateTime> date_from, date_to; // the period that was asked for

    Duration duration() const;
    MetricsStorage metrics() const;
    double success_rate() const;

    static const RecordType& record_type();
};

Duration calculate_scenario_duration(const std::vector<ScenarioRun>& scenario_runs);
MetricsStorage cumulate_scenario_metrics(const std::vector<ScenarioRun>& scenario_runs);
// The share of top-level steps that did not crash. A run without several counts as one step, and so does a
// crash between steps. 1 when there is nothing to count.
double calculate_steps_success_rate(const std::vector<ScenarioRun>& scenario_runs);

// The runs of a script in a period, both ends included; nothing when there are none. Folders that cannot be
// read are left out.
std::optional<ScenarioRunStats> calculate_scenario_metrics(const std::filesystem::path& stats_folder,
                                                           const std::string& script_name,
                                                           const std::optional<DateTime>& date_from = {},
                                                           const std::optional<DateTime>& date_to = {});

// The same for the running script since the first of this month.
std::optional<ScenarioRunStats> calculate_monthly_metrics(const std::filesystem::path& log_folder);

}
