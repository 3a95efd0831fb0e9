#pragma once

#include "tarvik/base/version.h"
#include "tarvik/constants/run_identity.h"
#include "tarvik/run/metrics.h"

#include <memory>
#include <optional>
#include <string>

namespace tarvik {

struct PlatformInfo
{
    std::string system, release, machine; // "Linux", "6.1.0", "x86_64"

    static const PlatformInfo& current();
    static const RecordType& record_type();
};

// What one scenario run was and what it used: the content of "metrics.json".
struct ScenarioInfo
{
    std::string prefect_flow_run_id = tarvik::prefect_flow_run_id();
    std::string prefect_flow_run_name = tarvik::prefect_flow_run_name();
    std::string tarvik_run_id = tarvik::tarvik_run_id();
    std::string script_name = get_running_script_name();
    DateTime start_time = DateTime::now_local();
    std::optional<DateTime> end_time;
    std::string core_version = VERSION;
    std::string python_version = interpreter_version();
    PlatformInfo platform = PlatformInfo::current();
    std::shared_ptr<MetricsStorage> metrics =
        std::make_shared<MetricsStorage>(); // the global context counts in it

    std::optional<Duration> duration() const; // nothing while it runs
    void set_end_time();                      // to now, once
    std::string as_pretty_table() const;

    static std::string interpreter_version();
    static const RecordType& record_type();
};

}
