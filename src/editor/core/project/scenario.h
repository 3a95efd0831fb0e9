#pragma once

#include "editor/core/assistant/description.h"
#include "editor/core/block/block.h"
#include "tarvik/base/date_time.h"
#include "tarvik/record/record.h"

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace tarvik::editor {

// How dates and numbers become texts, in patterns of CLDR.
struct DateFormat
{
    std::string format;

    static const RecordType& record_type();
};

struct DecimalFormat
{
    std::optional<std::string> format; // nothing: as the locale has it
    bool group_separator = false;

    static const RecordType& record_type();
};

struct LocaleFormat
{
    DateFormat datetime{"d.M.y HH:mm:ss"};
    DateFormat date{"d.M.y"};
    DecimalFormat decimal;

    static const RecordType& record_type();
};

// When a scenario runs by itself.
struct CronSchedule
{
    std::optional<std::string> timezone; // nothing: UTC
    std::string schedule_type = "cron";
    std::optional<std::string> cron;
    bool day_or = true; // of day of month and day of week, one is enough

    // At most so many times between the two, both included, in the schedule's own zone.
    std::vector<DateTime> occurrences(const DateTime& start, const DateTime& end, int most) const;

    static const RecordType& record_type();
};

struct ScheduleSettings
{
    std::optional<CronSchedule> config;
    bool auto_schedule = false;
    std::optional<std::string> run_profile;

    bool is_enabled() const;

    static const RecordType& record_type();
};

struct ScenarioOptions
{
    std::optional<int> implicit_wait_timeout, animation_timeout; // of scheduled runs; nothing: the editor's
    std::optional<std::string> locale_name;
    std::optional<LocaleFormat> locale_formats;
    std::optional<std::string> scenario_prompt;
    Mapping<ActionDescription> ai_descriptions; // by the blocks' ids
    Mapping<ActionDescription> ai_before_edits; // what blocks do that the user has described otherwise

    static const RecordType& record_type();
};

// What a project file holds.
struct Scenario
{
    Scenario(); // empty, with an id of its own

    std::string id; // names its vault and its scheduled runs
    BlockPtr root;
    std::optional<ScheduleSettings> schedule;
    ScenarioOptions settings;
    // Names in its vault. Expressions call them as variables, so on another machine only this tells what they
    // are.
    std::vector<std::string> vault_entries;
    ValueMap unknown; // what another version of the editor keeps in its file, where it stands there
};

using HiddenTexts = std::map<std::string, Secret>; // by their keys in the vault

// The text of a project file, and back. What no vault has yet stands there in the clear. `rebuild_lost` is
// for files: blocks whose class is back become what they were, and ids that are missing or stand twice are
// made anew.
std::string to_text(const Scenario& scenario, const HiddenTexts& in_clear = {});
Scenario scenario_from(std::string_view text, bool rebuild_lost);

Scenario load_scenario(const std::filesystem::path& file);
Scenario scenario_of(const std::filesystem::path& file, std::string_view content); // errors name the file
void save_scenario(const std::filesystem::path& file, const Scenario& scenario);

}
