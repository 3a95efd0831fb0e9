/*
 * Records what a scenario run was, where it ran and what it used, as a record for storage and as a
 * table for people. The platform is asked for once per process and copied into each ScenarioInfo.
 * The duration is derived from the start and end times, so it exists only after set_end_time or
 * when an end was read in.
 */
#include "tarvik/run/scenario_info.h"

#include "tarvik/base/host.h"
#include "tarvik/base/text_table.h"

#include <sys/utsname.h>

namespace tarvik {

const PlatformInfo& PlatformInfo::current()
{
    static const PlatformInfo platform = [] {
        // Zeroed first, so that the fields are empty texts should the call fail.
        utsname names{};
        ::uname(&names);
        return PlatformInfo{names.sysname, names.release, names.machine};
    }();
    return platform;
}

const RecordType& PlatformInfo::record_type()
{
    static const RecordType type = RecordBuilder<PlatformInfo>("PlatformInfo")
                                       .fields(TARVIK_MEMBERS(PlatformInfo, system, release, machine));
    return type;
}

std::string ScenarioInfo::interpreter_version()
{
    std::string version = host().interpreter_version();
    // "3.11.4 (main)" becomes "3.11.4". Without a space, find gives npos and the whole text stays.
    return version.substr(0, version.find(' '));
}

std::optional<Duration> ScenarioInfo::duration() const
{
    return end_time ? std::optional(*end_time - start_time) : std::nullopt;
}

void ScenarioInfo::set_end_time()
{
    // The first call decides; later ones leave the end, and with it the duration, as it is.
    if (!end_time)
        end_time = DateTime::now_local();
}

std::string ScenarioInfo::as_pretty_table() const
{
    std::vector<std::pair<std::string, std::string>> rows;
    // Kept in a variable so that the map outlives the loop over it. The custom metrics are nested
    // there, so they are skipped and get a row each below, labelled with the name in their
    // description.
    Value counters = to_value(*metrics);
    for (const auto& [name, value] : counters.as_map())
        if (name != Value("additional_metrics"))
            rows.emplace_back(name.as_text(), printed(value));
    for (const auto& [name, counts] : metrics->additional_metrics.all())
        rows.emplace_back(counts.step_metric.name, printed(counts.metric_output()));
    return framed_table("Tarvik Scenario Info", {"Key", "Value"}, rows);
}

const RecordType& ScenarioInfo::record_type()
{
    static const RecordType type =
        RecordBuilder<ScenarioInfo>("ScenarioInfo")
            .fields(TARVIK_MEMBERS(ScenarioInfo, prefect_flow_run_id, prefect_flow_run_name, tarvik_run_id,
                                   script_name))
            .field("start_time", &ScenarioInfo::start_time)
            .check([](const DateTime& time, Problems& problems) {
                if (!time.has_offset())
                    problems.add("Start time must be timezone aware");
            })
            .fields(TARVIK_MEMBERS(ScenarioInfo, end_time, core_version, python_version, platform, metrics))
            .computed("duration", [](const ScenarioInfo& info) {
                auto duration = info.duration();
                // A run without an end is written with a null duration, not with zero.
                return duration ? Value(*duration) : Value();
            });
    return type;
}

}
