/*
 * Sums up the run folders below an input folder, as a log and as text files. show_local_stats
 * picks the folders by name, date and script and sorts them into months, or into one group for
 * everything. For each group show_month loads the runs, splits them by script and has log_and_save
 * report each script, followed by a total where there are several. A folder that cannot be loaded
 * costs a warning but does not stop the rest.
 */
#include "cli/log/local_stats.h"

#include "cli/log/dates.h"
#include "tarvik/base/files.h"
#include "tarvik/constants/run_folder.h"
#include "tarvik/logging/simple_logger.h"
#include "tarvik/record/mapping.h"
#include "tarvik/run/scenario_run.h"
#include "tarvik/run/time_span.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik::cli {

namespace {

using std::filesystem::path;

using RunsByScript = Mapping<std::vector<ScenarioRun>>;

// Writes the same lines to the log and to the file, so the two cannot differ. The success rate is
// a share that is shown in percent: 0.875 becomes 87.50%.
void log_and_save(const ScenarioRunStats& stats, const path& file)
{
    const std::vector<std::string> lines{
        "Total duration: " + format_timedelta(stats.duration(), true),
        "Metrics: " + printed(to_value(stats.metrics())),
        fmt::format("Success rate: {:.2f}%", stats.success_rate() * 100),
    };
    std::string text;
    for (const std::string& line : lines) {
        get_simple_logger().info(line);
        text += line + "\n";
    }
    // The output folder may not exist before the first file is written.
    std::filesystem::create_directories(file.parent_path());
    write_file(file, text);
}

RunsByScript load_runs(const std::vector<path>& folders)
{
    RunsByScript scripts;
    for (const path& folder : folders) {
        try {
            // Loading comes before the map is touched, so a folder that fails adds no script, and
            // each script in the result has at least one run.
            ScenarioRun run = ScenarioRun::load_from_stats_folder(folder);
            // std::move is only a cast here; the run is moved inside push_back, after its script
            // name has served as the key.
            scripts[run.scenario_info.script_name].push_back(std::move(run));
        } catch (const std::exception& error) {
            get_simple_logger().warning(std::string("Missing data: ") + error.what());
        }
    }
    return scripts;
}

void show_month(const std::string& month, const std::vector<path>& folders, const path& output)
{
    Logger& log = get_simple_logger();
    const std::string header = "------ Statistics | Month: " + month + " ------";
    // As many dashes as the header has characters, to form a line above it.
    log.info(std::string(header.size(), '-'));
    log.info(header);
    const RunsByScript scripts = load_runs(folders);
    std::vector<ScenarioRun> all;
    for (const auto& [script, runs] : scripts) {
        log.info("");
        log.info("------ Statistics | " + script + " ------");
        log_and_save({.name = script, .runs = runs}, output / (month + "-" + script + "-stats.txt"));
        all.insert(all.end(), runs.begin(), runs.end());
    }
    if (scripts.empty())
        log.warning("No statistics found for this month");
    // With a single script the summary would only repeat its figures.
    if (scripts.size() > 1) {
        log.info("---------- Summary ----------");
        log_and_save({.name = "Total Summary", .runs = all}, output / (month + "-total_stats.txt"));
    }
}

}

void show_local_stats(const Arguments& arguments)
{
    Logger& log = get_simple_logger();
    const path input = arguments.path("input");
    std::vector<path> folders;
    for (const auto& entry : std::filesystem::directory_iterator(input))
        if (entry.is_directory() && has_run_folder_name(entry.path()))
            folders.push_back(entry.path());
    // The directory iterator gives no fixed order, so sorting makes the output the same from run
    // to run.
    std::ranges::sort(folders);
    if (folders.empty())
        return log.error("No run folders found in " + input.string());
    log.info(fmt::format("Found {} run-folders in {}", folders.size(), input.string()));

    // An option that was not given becomes an empty bound. The first parameter is what day_from
    // gets to name the option by.
    auto day = [&](const std::string& names, const std::string& name) -> std::optional<DateTime> {
        if (!arguments.has(name))
            return {};
        return day_from(names, arguments.text(name)).as_local();
    };
    const auto script = arguments.has("name") ? std::optional(arguments.text("name")) : std::nullopt;
    const auto since = day("-s, --start-date", "start-date"), until = day("-e, --end-date", "end-date");
    Mapping<std::vector<path>> months;
    std::size_t count = 0;
    // The filter gets one folder at a time, so that a run it lets through can be tied to the path
    // of its folder.
    for (const path& folder : folders)
        for (const LogRunFolder& run : filter_run_folders(since, until, script, {folder})) {
            // A run of March 2026 goes under 03-2026 with the monthly flag and under all-data
            // without it. This key also begins the names of the saved files.
            months[arguments.flag("monthly") ? format_time(run.date, "%m-%Y") : "all-data"].push_back(folder);
            ++count;
        }
    if (count == 0)
        return log.warning("No folders to process. Check your filtering criteria: start_date='" +
                           arguments.text("start-date") + "', end_date='" + arguments.text("end-date") +
                           "', name='" + arguments.text("name") + "'");
    log.info(fmt::format("Found {} run-folders matching the criteria", count));
    for (const auto& [month, of_month] : months)
        show_month(month, of_month, arguments.path("output"));
}

}
