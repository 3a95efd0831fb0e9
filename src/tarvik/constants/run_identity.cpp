#include "tarvik/constants/run_identity.h"

#include "tarvik/base/host.h"
#include "tarvik/base/text.h"

#include <charconv>
#include <filesystem>

namespace tarvik {

const std::string& tarvik_run_id()
{
    static const std::string id = [] {
        std::string flow_run = prefect_flow_run_id();
        return flow_run.empty() ? to_hex(uuid4_bytes()) : flow_run;
    }();
    return id;
}

std::string prefect_flow_run_id()
{
    return host().flow_run_id();
}

std::string prefect_flow_run_name()
{
    return host().flow_run_name();
}

std::optional<int> get_prefect_major_version()
{
    std::string version = host().orchestrator_version();
    int major = 0;
    auto [stop, error] = std::from_chars(version.data(), version.data() + version.size(), major);
    return error == std::errc() ? std::optional(major) : std::nullopt;
}

std::string get_running_script_name()
{
    std::string name = std::filesystem::path(host().script_name()).stem().string();
    return name.empty() || name.starts_with('<') ? "console" : name; // "<stdin>", "<input>"
}

}
