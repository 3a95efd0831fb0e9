#pragma once

#include <optional>
#include <string>

namespace tarvik {

// The id of this run: the orchestrator's where there is one, else random. Stays the same in one process.
const std::string& tarvik_run_id();

// Empty, or nothing, outside an orchestrated run.
std::string prefect_flow_run_id();
std::string prefect_flow_run_name();
std::optional<int> get_prefect_major_version();

// The main script's file name without its extension; "console" where somebody types the lines.
std::string get_running_script_name();

}
