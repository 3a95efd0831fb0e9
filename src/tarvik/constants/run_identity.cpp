#include "tarvik/constants/run_identity.h"

#include "tarvik/base/host.h"
#include "tarvik/base/text.h"

#include <atomic>
#include <charconv>
#include <filesystem>

namespace tarvik {

const std::string& tarvik_run_id()
{
    static std::atomic<bool> is_known = false;
    // Asked before others wait for the variable: one of them may hold the lock that the host needs to answer.
    const std::string flow_run = is_known ? "" : prefect_flow_run_id();
    static const std::string id = flow_run.empty() ? to_hex(uuid4_bytes()) : flow_run;
    is_known = true;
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
