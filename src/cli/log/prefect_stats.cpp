/*
 * Fetches flow runs from a Prefect server over GraphQL and reports them in the log, as raw JSON
 * and as a workbook. show_prefect_stats checks the dates and cuts the time between them into
 * ranges, and show_range takes each of these from query to files. On the way runs_from turns the
 * reply into a list of finished runs without duplicates, and by_flow groups them for the figures
 * of each flow. A range that fails or is empty does not stop the next one, but a lost connection
 * ends the command.
 */
#include "cli/log/prefect_stats.h"

#include "cli/kit/console.h"
#include "cli/log/dates.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"
#include "tarvik/http/errors.h"
#include "tarvik/http/graphql.h"
#include "tarvik/logging/simple_logger.h"
#include "tarvik/record/json.h"
#include "tarvik/record/mapping.h"
#include "tarvik/record/text_in.h"
#include "tarvik/run/prefect_flow.h"
#include "tarvik/run/time_span.h"
#include "tarvik/table/workbook_writer.h"

#include <fmt/format.h>
#include <set>

namespace tarvik::cli {

namespace {

using std::filesystem::path;
using Runs = std::vector<PrefectFlowRun>;

// A stretch of days, of which start and end are shown to the user and query_end goes into the
// query. Where only two values are given, query_end takes the value of end, so it has to stay
// declared after it.
struct Range
{
    DateTime start, end;
    DateTime query_end = end; // the server leaves out this day

    std::string text(const char* separator) const { return day(start) + separator + day(end); }
    static std::string day(const DateTime& time) { return format_time(time, "%Y-%m-%d"); }
};

// The limits are whole days without a time. The filter works on the start of the task run, while
// the fields that are read belong to the flow run above it.
std::string query_of(const Range& range)
{
    return "query{task_run_artifact(where:{task_run:{start_time:{_gt:\"" + Range::day(range.start) +
           "\",_lt:\"" + Range::day(range.query_end) +
           "\"}}}){data task_run{flow_run{id start_time end_time state scheduled_start_time "
           "flow{id name is_schedule_active project{name}}}}}}";
}

// Cuts at the first day of each month. From 2026-01-15 to 2026-03-10 the ranges are January 15 to
// February 1, February 1 to March 1, and March 1 to March 10. Without the monthly flag the loop is
// skipped and one range covers it all.
std::vector<Range> ranges_between(DateTime start, const DateTime& end, bool is_monthly)
{
    std::vector<Range> ranges;
    while (is_monthly) {
        DateTime::Fields month = start.fields();
        // December leads to January of the next year: 12 % 12 + 1 is 1.
        const DateTime next({month.month == 12 ? month.year + 1 : month.year, month.month % 12 + 1, 1});
        if (next > end)
            break;
        ranges.push_back({start, next});
        start = next;
    }
    // One day more is asked for, so that the end date itself is included. If the end is the first
    // of a month, this range holds just that day.
    ranges.push_back({start, end, end + std::chrono::hours(24)});
    return ranges;
}

// One for each run that has an artifact, and has ended.
Runs runs_from(const Value& data)
{
    Runs runs;
    std::set<std::string> known;
    const Value& artifacts = data["task_run_artifact"];
    // A reply without a list counts as one without runs.
    for (const Value& artifact : artifacts.is_list() ? artifacts.as_list() : ValueList()) {
        // A copy, because the markdown is added to it below, while the reply is later saved as it
        // came.
        Value run = artifact["task_run"]["flow_run"];
        const std::string id = text_in(run, "id");
        // Several artifacts can belong to one flow run; the first one decides. The id is noted
        // before the check for an end, so further artifacts of an unfinished run are reported as
        // duplicates.
        if (!known.insert(id).second) {
            get_simple_logger().warning("Duplicate flow run ID '" + id + "' found, skipping");
            continue;
        }
        if (run["start_time"].is_null() || run["end_time"].is_null()) {
            get_simple_logger().warning("Flow run '" + id + "' has not ended, skipping");
            continue;
        }
        const Value& markdown = artifact["data"]["markdown"];
        // An artifact without markdown gets an empty text, so that the record always has this
        // field to read.
        run.as_map()["markdown"] = markdown.is_text() ? markdown : Value("");
        runs.push_back(from_value<PrefectFlowRun>(run, "flow run '" + id + "'"));
    }
    return runs;
}

Mapping<Runs> by_flow(const Runs& runs)
{
    Mapping<Runs> flows;
    for (const PrefectFlowRun& run : runs)
        flows[run.flow.name].push_back(run);
    return flows;
}

// The list must not be empty, as its size is the divisor. The groups of by_flow hold at least one
// run each. The count is cast to a signed type to keep the division signed.
Duration average_of(const Runs& runs)
{
    return calculate_flows_duration(runs) / std::int64_t(runs.size());
}

void log_flow(const std::string& name, const Runs& runs)
{
    Logger& log = get_simple_logger();
    log.info("----------- " + name + " -----------");
    log.info(fmt::format("Total runs: {}", runs.size()));
    log.info("Total duration: " + format_timedelta(calculate_flows_duration(runs)));
    log.info("Average duration: " + format_timedelta(average_of(runs)));
    log.info(fmt::format("Success rate: {:.2f}%", calculate_flows_success_rate(runs) * 100));
}

void save_workbook(const path& file, const Runs& runs)
{
    NewSheet all{"Flow Runs",
                 {"flow_run_id", "start_time", "end_time", "duration", "flow_name", "state", "is_test",
                  "project_name", "markdown_report_section", "markdown_error_section"},
                 {}};
    // The cells must stay in the order of the column names above. A flow counts as a test if its
    // name has [TEST] in it, in capitals or not.
    for (const PrefectFlowRun& run : runs)
        all.rows.push_back({run.id, run.start_time, run.end_time, run.duration(), run.flow.name, run.state,
                            ascii_upper(run.flow.name).find("[TEST]") != std::string::npos,
                            run.flow.project_name, run.markdown.report_section, run.markdown.error_section});
    NewSheet summary{"Summarized Stats",
                     {"flow_name", "number_of_runs", "total_duration", "average_duration", "success_rate"},
                     {}};
    // Here the success rate stays a share such as 0.95, where log_flow writes 95.00%.
    for (const auto& [name, of_flow] : by_flow(runs))
        summary.rows.push_back({name, of_flow.size(), calculate_flows_duration(of_flow), average_of(of_flow),
                                calculate_flows_success_rate(of_flow)});
    write_workbook(file, {all, summary});
}

void show_range(const std::string& endpoint, const Range& range, const path& output)
{
    Logger& log = get_simple_logger();
    Value data;
    // A connection error is caught first and thrown on, since the other ranges would ask the same
    // endpoint. Any other failure is logged, and the caller goes on with the next range.
    try {
        data = execute_graphql_query(endpoint, query_of(range));
    } catch (const HttpConnectionError&) {
        throw;
    } catch (const std::exception& error) {
        return log.error("Error occurred while fetching data for " + range.text(" - ") + ": " + error.what());
    }
    const Runs runs = runs_from(data);
    if (runs.empty())
        return log.warning("No data found for " + range.text(" - "));
    log.info("------- Range " + range.text(" - ") + " -------");
    for (const auto& [name, of_flow] : by_flow(runs))
        log_flow(name, of_flow);
    std::filesystem::create_directories(output);
    // The reply is saved whole, including the runs that runs_from has skipped.
    write_file(generate_file_name(output, "prefect_graphql_raw", "json"), to_json(data, {.indent = 4}));
    save_workbook(generate_file_name(output, "prefect_flow_runs_" + range.text("_"), "xlsx"), runs);
}

}

void show_prefect_stats(const Arguments& arguments)
{
    constexpr int LIMIT_DAYS = 182;
    constexpr const char* END = "-ed, --end-date";
    const DateTime start = day_from("-sd, --start-date", arguments.text("start-date")),
                   end = day_from(END, arguments.text("end-date"));
    if (end <= start)
        throw bad_value(END, "End date should be later than start date");
    // The division gives whole days. From 2026-01-01, an end of 2026-07-02 makes 182 days and is
    // allowed; a day later is refused.
    if (const auto days = (end - start) / std::chrono::hours(24); days > LIMIT_DAYS)
        throw bad_value(END,
                        fmt::format("Difference between start and end date should be at most {} days, not {} "
                                    "days",
                                    LIMIT_DAYS, days));
    for (const Range& range : ranges_between(start, end, arguments.flag("monthly")))
        show_range(arguments.text("endpoint"), range, arguments.path("output"));
}

void ping_prefect(const Arguments& arguments)
{
    // A minimal query whose reply is printed as it is. Errors are not caught here and go up to the
    // caller.
    print(to_json(execute_graphql_query(arguments.text("endpoint"), "query{hello}")));
}

}
