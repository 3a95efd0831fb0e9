/*
 * Describes how flows and their runs are read from the server's answers, and sums up lists of
 * runs. Two hooks bring input into the expected shape: one lifts a project's name out of its
 * object, the other splits a report text into two sections. The success rate and the total
 * duration share one test of success.
 */
#include "tarvik/run/prefect_flow.h"

#include "tarvik/base/text.h"

#include <algorithm>

namespace tarvik {

namespace {

bool succeeded(const PrefectFlowRun& run)
{
    return run.state == "Success";
}

// Older answers hold the project as an object.
void take_name_of_project(Value& input, Problems&)
{
    // Input with {"project": {"name": "Claims"}} gains "project_name": "Claims". A project without
    // a name gives an empty text, and input whose project is no object passes unchanged.
    if (!input.is_map() || !input["project"].is_map())
        return;
    Value name = input["project"]["name"];
    input.as_map()["project_name"] = name.is_null() ? Value("") : name;
}

// The line that is exactly this heading. A report may have headings like "### Errors".
std::size_t find_error_section(const std::string& text)
{
    const std::string heading = "# Error\n";
    // The line break in front keeps "## Error" from matching and the one behind keeps out "#
    // Errors". At the very start of the text no break comes before the heading, hence the separate
    // test.
    return text.starts_with(heading) ? 0 : text.find("\n" + heading);
}

void split_markdown(Value& input, Problems&)
{
    if (!input.is_text())
        return;
    // A copy, because input is overwritten below while its text is still needed.
    std::string text = input.as_text();
    auto error = find_error_section(text);
    if (error == text.npos)
        input = ValueMap{{"report_section", text}};
    else
        input = ValueMap{{"report_section", trim(text.substr(0, error))},
                         {"error_section", trim(text.substr(error))}};
}

}

const RecordType& PrefectFlow::record_type()
{
    static const RecordType type =
        RecordBuilder<PrefectFlow>("PrefectFlow")
            .fields(TARVIK_MEMBERS(PrefectFlow, id, name, is_schedule_active, project_name))
            .required()
            .before(take_name_of_project);
    return type;
}

const RecordType& PrefectMarkdownReport::record_type()
{
    static const RecordType type =
        RecordBuilder<PrefectMarkdownReport>("PrefectMarkdownReport")
            .fields(TARVIK_MEMBERS(PrefectMarkdownReport, report_section, error_section));
    return type;
}

const RecordType& PrefectFlowRun::record_type()
{
    static const RecordType type =
        RecordBuilder<PrefectFlowRun>("PrefectFlowRun")
            .fields(
                TARVIK_MEMBERS(PrefectFlowRun, id, start_time, end_time, state, scheduled_start_time, flow))
            .required()
            .field("markdown", &PrefectFlowRun::markdown)
            .convert(split_markdown)
            .computed("duration", [](const PrefectFlowRun& run) { return Value(run.duration()); });
    return type;
}

double calculate_flows_success_rate(const std::vector<PrefectFlowRun>& flow_runs)
{
    if (flow_runs.empty())
        return 0;
    // Both sides are made double first, since whole numbers would turn 3 of 4 into 0 and not 0.75.
    return static_cast<double>(std::ranges::count_if(flow_runs, succeeded)) /
           static_cast<double>(flow_runs.size());
}

Duration calculate_flows_duration(const std::vector<PrefectFlowRun>& flow_runs)
{
    Duration total{};
    // Runs that overlap in time each count in full, so this is the time worked, not the time
    // passed.
    for (const PrefectFlowRun& run : flow_runs)
        if (succeeded(run))
            total += run.duration();
    return total;
}

}
