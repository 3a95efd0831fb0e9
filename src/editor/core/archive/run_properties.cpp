/*
 * Describes how the properties of a run are stored and read, and what the editor shows for status
 * and mode. Before a stored value becomes a typed field, converters replace what this version does
 * not know, so archives of other versions can still be opened. As that hides the original, the
 * stored values are looked at a second time to tell whether anything was replaced.
 */
#include "editor/core/archive/run_properties.h"

#include "editor/core/resources/resource_paths.h"
#include "editor/core/texts/translation.h"
#include "tarvik/base/number_text.h"
#include "tarvik/base/text.h"

namespace tarvik::editor {

namespace {

constexpr const char* FORMER_SUCCESS_EXCEPTION = "Success - Exception retried";

// Makes a converter for one enumeration. The stored value is changed in place, and only if it is
// none of the known ones.
template <Enumeration E>
auto unknown_is(E otherwise)
{
    return [otherwise](Value& text, Problems&) {
        if (!enum_type(E{}).with_value(text))
            text = enum_value(otherwise);
    };
}

void read_status(Value& status, Problems& problems)
{
    // The former wording has to be translated first, or the check after it would turn it into
    // CORRUPTED.
    if (status == Value(FORMER_SUCCESS_EXCEPTION))
        status = enum_value(ScenarioEndStatus::SUCCESS_EXCEPTION);
    unknown_is(ScenarioEndStatus::CORRUPTED)(status, problems);
}

// Takes 3 as well as "3"; anything else gives nothing.
std::optional<int> whole_number(const Value& value)
{
    if (auto* number = value.get_if<std::int64_t>())
        return static_cast<int>(*number);
    return value.is_text() ? number_from<int>(value.as_text()) : std::nullopt;
}

void read_version(Value& version, Problems&)
{
    ValueList numbers;
    if (version.is_list())
        for (const Value& part : version.as_list())
            if (auto number = whole_number(part))
                numbers.push_back(*number);
    // Both counts are needed. Unreadable parts were skipped, so [1, 0, 0, 0, "x"] also leaves four
    // numbers, but its own length of 5 rejects it. The second test runs only after the first, when
    // the value is surely a list.
    const bool is_version = numbers.size() == 4 && version.as_list().size() == 4;
    version = is_version ? Value(std::move(numbers)) : Value();
}

Value write_time(const std::optional<DateTime>& time, const WriteStyle& style)
{
    return time ? record_rules::utc_as_z(*time, style) : Value();
}

}

// clang-format off
const RecordType& ScenarioRunProperties::record_type()
{
    // Built at the first call and shared by all later ones. The names given here are the keys in
    // the stored properties, so renaming one loses that value in existing archives.
    static const RecordType type = RecordBuilder<ScenarioRunProperties>("ScenarioRunProperties")
        .fields(TARVIK_MEMBERS(ScenarioRunProperties, scenario_name, project_file))
        .fields(TARVIK_MEMBERS(ScenarioRunProperties, start_time, end_time)).written_as(write_time)
        .field("status", &ScenarioRunProperties::status).convert(read_status)
        .field("execution_mode", &ScenarioRunProperties::execution_mode).convert(unknown_is(ScenarioExecutionMode::MANUAL))
        .fields(TARVIK_MEMBERS(ScenarioRunProperties, metrics_storage, editor_version))
        .field("editor_version_tuple", &ScenarioRunProperties::editor_version_tuple).convert(read_version);
    return type;
}
// clang-format on

ScenarioRunProperties properties_from(const Value& stored, bool* holds_unknown)
{
    auto properties = from_value<ScenarioRunProperties>(stored, "the properties of the run");
    // Looks at the value as stored, since in `properties` it is already replaced: an unknown
    // status "Paused" is CORRUPTED there. A missing field is not unknown, and neither is the
    // former wording.
    auto is_unknown = [&](const char* field, const EnumType& type) {
        const Value* value = stored.as_map().find(field);
        return value && !type.with_value(*value) && *value != Value(FORMER_SUCCESS_EXCEPTION);
    };
    if (holds_unknown)
        *holds_unknown = is_unknown("status", enum_type(ScenarioEndStatus{})) ||
                         is_unknown("execution_mode", enum_type(ScenarioExecutionMode{})) ||
                         (!stored["editor_version_tuple"].is_null() && !properties.editor_version_tuple);
    return properties;
}

QString get_status_text(ScenarioEndStatus status)
{
    return T("ScenarioEndStatus", enum_text(status).c_str());
}

QLatin1StringView get_status_icon(ScenarioEndStatus status)
{
    using namespace Rc_IconsPaths;
    // Indexed by the value of the status, so the order must be that of EDITOR_END_STATUSES:
    // CANCELLED, the fourth, takes the fourth icon. A new status needs its icon at the same place,
    // or the index points to a wrong one or past the end.
    static constexpr std::array ICONS{STATUS_FAILED,  STATUS_SUCCESS, STATUS_SUCCESS,
                                      STATUS_STOPPED, STATUS_STOPPED, WARNING};
    return ICONS[static_cast<std::size_t>(status)];
}

QString get_execution_mode_text(ScenarioExecutionMode mode)
{
    return T("ScenarioExecutionMode", enum_text(mode).c_str());
}

}
