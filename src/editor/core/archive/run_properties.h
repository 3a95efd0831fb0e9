#pragma once

#include "tarvik/record/record.h"
#include "tarvik/run/metrics.h"

#include <QString>

#include <array>
#include <filesystem>
#include <optional>
#include <string>

namespace tarvik::editor {

#define EDITOR_END_STATUSES(X)                                                                               \
    X(FAILURE, "Failure")                                                                                    \
    X(SUCCESS, "Success")                                                                                    \
    X(SUCCESS_EXCEPTION, "Success - retried after exception")                                                \
    X(CANCELLED, "Cancelled")                                                                                \
    X(FORCE_CANCELLED, "Cancelled - Force quit")                                                             \
    X(CORRUPTED, "Corrupted") /* another version's */
TARVIK_TEXT_ENUMERATION(ScenarioEndStatus, EDITOR_END_STATUSES)

QString get_status_text(ScenarioEndStatus status);
QLatin1StringView get_status_icon(ScenarioEndStatus status); // a resource

#define EDITOR_EXECUTION_MODES(X) X(SCHEDULED, "Scheduled") X(MANUAL, "Manual")
TARVIK_TEXT_ENUMERATION(ScenarioExecutionMode, EDITOR_EXECUTION_MODES)

QString get_execution_mode_text(ScenarioExecutionMode mode);

// What is known of a run without reading its log.
struct ScenarioRunProperties
{
    std::string scenario_name;
    std::optional<std::filesystem::path> project_file;
    std::optional<DateTime> start_time, end_time;
    ScenarioEndStatus status = ScenarioEndStatus::SUCCESS;
    ScenarioExecutionMode execution_mode = ScenarioExecutionMode::MANUAL;
    MetricsStorage metrics_storage;
    std::string editor_version; // that saved it, "1.0.0"
    std::optional<std::array<int, 4>> editor_version_tuple;

    static const RecordType& record_type();
};

// What this version does not know becomes CORRUPTED, MANUAL or no version; `holds_unknown` tells whether that
// happened. Throws ValidationError for what fits no version.
ScenarioRunProperties properties_from(const Value& stored, bool* holds_unknown = nullptr);

}
