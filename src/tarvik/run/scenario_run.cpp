/*
 * Loads the results that finished runs left on disk and sums them up. calculate_scenario_metrics
 * picks the run folders that fit a script and a period, reads each into a ScenarioRun and hands
 * them back as one ScenarioRunStats; calculate_monthly_metrics asks it for the current month. The
 * stats object stores the runs and the question asked, but no sums: duration, metrics and success
 * rate are worked out from the runs at each call, and the computed fields of its record go through
 * the same methods.
 */
#include "tarvik/run/scenario_run.h"

#include "tarvik/base/files.h"
#include "tarvik/constants/run_folder.h"

#include <algorithm>

namespace tarvik {

ScenarioRun ScenarioRun::load_from_stats_folder(const std::filesystem::path& folder_path)
{
    auto metrics = get_stats_run_metrics_file(folder_path), steps = get_stats_run_steps_file(folder_path);
    if (!std::filesystem::exists(metrics))
        throw FileNotFoundError("Metrics file not found: " + metrics.string());
    ScenarioRun run;
    run.scenario_info = from_json<ScenarioInfo>(read_file(metrics), metrics.string());
    // Without a steps file step_run stays empty. Such a run still counts towards duration and
    // metrics, but the success rate skips it.
    if (std::filesystem::exists(steps))
        run.step_run = from_json<StepRun>(read_file(steps), steps.string());
    return run;
}

const RecordType& ScenarioRun::record_type()
{
    static const RecordType type = RecordBuilder<ScenarioRun>("ScenarioRun")
                                       .field("scenario_info", &ScenarioRun::scenario_info)
                                       .required()
                                       .field("step_run", &ScenarioRun::step_run);
    return type;
}

Duration ScenarioRunStats::duration() const
{
    return calculate_scenario_duration(runs);
}

MetricsStorage ScenarioRunStats::metrics() const
{
    return cumulate_scenario_metrics(runs);
}

double ScenarioRunStats::success_rate() const
{
    return calculate_steps_success_rate(runs);
}

const RecordType& ScenarioRunStats::record_type()
{
    static const RecordType type =
        RecordBuilder<ScenarioRunStats>("ScenarioRunStats")
            .immutable()
            .fields(TARVIK_MEMBERS(ScenarioRunStats, name, runs))
            .required()
            .fields(TARVIK_MEMBERS(ScenarioRunStats, date_from, date_to))
            .computed("duration", [](const ScenarioRunStats& stats) { return Value(stats.duration()); })
            .computed("metrics", [](const ScenarioRunStats& stats) { return to_value(stats.metrics()); })
            .computed("success_rate",
                      [](const ScenarioRunStats& stats) { return Value(stats.success_rate()); });
    return type;
}

Duration calculate_scenario_duration(const std::vector<ScenarioRun>& scenario_runs)
{
    Duration total{};
    // A run that yields no duration adds zero, so it does not make the whole total unknown.
    for (const ScenarioRun& run : scenario_runs)
        total += run.scenario_info.duration().value_or(Duration::zero());
    return total;
}

MetricsStorage cumulate_scenario_metrics(const std::vector<ScenarioRun>& scenario_runs)
{
    MetricsStorage total;
    for (const ScenarioRun& run : scenario_runs)
        total += *run.scenario_info.metrics;
    return total;
}

double calculate_steps_success_rate(const std::vector<ScenarioRun>& scenario_runs)
{
    using enum StepRunState;
    int successes = 0, failures = 0;
    // FAILED means that a step ended with a warning, so it counts as a success. A step still
    // RUNNING raises neither number and leaves the rate as it is.
    auto count = [&](const StepRun& step) {
        successes += step.state == COMPLETED || step.state == FAILED;
        failures += step.state == CRASHED;
    };
    for (const ScenarioRun& run : scenario_runs) {
        if (!run.step_run)
            continue;
        const StepRun& root = *run.step_run;
        const bool has_several = root.sub_steps.size() > 1;
        // Remembered to tell whether a sub step of this run explains the crash of its root.
        const int failures_before = failures;
        if (has_several)
            for (const auto& step : root.sub_steps)
                count(*step);
        // With one sub step or none the root stands for the run. Otherwise the root is added when
        // it crashed and no sub step did: three completed steps and a crash after them give 3 / 4
        // = 0.75. If one of the three crashed, the result is 2 / 3, as the root would count the
        // same crash twice.
        if (!has_several || (root.state == CRASHED && failures == failures_before))
            count(root);
    }
    return successes + failures == 0 ? 1.0 : static_cast<double>(successes) / (successes + failures);
}

std::optional<ScenarioRunStats> calculate_scenario_metrics(const std::filesystem::path& stats_folder,
                                                           const std::string& script_name,
                                                           const std::optional<DateTime>& date_from,
                                                           const std::optional<DateTime>& date_to)
{
    if (!std::filesystem::is_directory(stats_folder))
        throw NotADirectoryError("Stats folder " + stats_folder.string() + " does not exist");
    // Asked for one by one, because the record of an older folder does not lead back to its path.
    auto is_wanted = [&](const std::filesystem::path& folder) {
        // The name is tested first, so filter_run_folders is not asked about folders that are not
        // named like a run.
        return has_run_folder_name(folder) &&
               !filter_run_folders(date_from, date_to, script_name, {folder}).empty();
    };
    std::vector<std::filesystem::path> folders;
    for (const auto& entry : std::filesystem::directory_iterator(stats_folder))
        if (entry.is_directory() && is_wanted(entry.path()))
            folders.push_back(entry.path());
    // The directory iterator promises no order; sorting by path makes the order of the runs
    // repeatable.
    std::ranges::sort(folders);

    ScenarioRunStats stats{script_name, {}, date_from, date_to};
    for (const auto& folder : folders) {
        try {
            // A run is appended after it has loaded completely, so a folder that throws leaves
            // nothing behind in the list. Exceptions other than the two caught here end the whole
            // calculation.
            stats.runs.push_back(ScenarioRun::load_from_stats_folder(folder));
        } catch (const FileNotFoundError&) { // a run that still goes on, or was killed
        } catch (const ValueError&) {
        }
    }
    return stats.runs.empty() ? std::nullopt : std::optional(std::move(stats));
}

std::optional<ScenarioRunStats> calculate_monthly_metrics(const std::filesystem::path& log_folder)
{
    DateTime now = DateTime::now_local();
    // Derived from the same reading of the clock as the upper end, so both ends stay in one month
    // even if the month changes during the call.
    DateTime first_of_month = DateTime({.year = now.fields().year, .month = now.fields().month}).as_local();
    return calculate_scenario_metrics(get_stats_folder(log_folder), get_running_script_name(), first_of_month,
                                      now);
}

}
