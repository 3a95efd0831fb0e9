#pragma once

#include "tarvik/record/record.h"

#include <string>
#include <vector>

namespace tarvik {

// Runs as the orchestration server tells of them.
struct PrefectFlow
{
    std::string id;
    std::string name;
    bool is_schedule_active = false;
    std::string project_name;

    static const RecordType& record_type();
};

struct PrefectMarkdownReport
{
    std::string report_section, error_section;

    static const RecordType& record_type();
};

struct PrefectFlowRun
{
    std::string id;
    DateTime start_time, end_time;
    std::string state;
    DateTime scheduled_start_time;
    PrefectFlow flow;
    PrefectMarkdownReport markdown; // read from one text, too; its part from "# Error" on tells of errors

    Duration duration() const { return end_time - start_time; }

    static const RecordType& record_type();
};

// Both look at the runs whose state is "Success".
double calculate_flows_success_rate(const std::vector<PrefectFlowRun>& flow_runs); // 0 without runs
Duration calculate_flows_duration(const std::vector<PrefectFlowRun>& flow_runs);

}
