/*
 * Turns the text of a project file into a Scenario and back. Reading parses the JSON, checks the
 * id, builds the tree of blocks, reads schedule and settings through their record types, whose
 * hooks settle former names and empty texts, and then gathers the fields that nothing here knows.
 * Writing goes the other way and merges those fields in at the end, so that they outlast a round
 * trip. For files, scenario_of has lost blocks rebuilt and names the file in errors. The times of
 * a schedule are worked out in Python.
 */
#include "editor/core/project/scenario.h"

#include "editor/core/blocks/families.h"
#include "editor/core/log/editor_log.h"
#include "editor/core/project/cron.h"
#include "editor/core/python/reference.h"
#include "editor/core/stored/document_file.h"
#include "editor/core/texts/translation.h"
#include "tarvik/base/ascii.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"
#include "tarvik/record/json.h"

#include <fmt/format.h>

#include <set>

namespace tarvik::editor {

namespace {

// A block's id shorter than this counts as missing, the empty one too.
constexpr std::size_t SHORTEST_ID = 10;
constexpr std::string_view FORMER_CONFIG = "cron_schedule"; // what older files call the config of a schedule

// Works on the raw map before the fields are read. Where both names are there, the former one
// wins.
void one_kind_of_schedule(Value& settings, Problems&)
{
    if (!settings.is_map())
        return;
    ValueMap& fields = settings.as_map();
    if (const Value* former = fields.find(FORMER_CONFIG)) {
        // The right side of an assignment is evaluated first, so `former` is read before "config"
        // may be added to the map it points into.
        fields["config"] = Value(*former);
        fields.erase(FORMER_CONFIG);
    }
    // A config that counts as false becomes null, so that no CronSchedule of mere defaults arises
    // from it.
    if (Value* config = fields.find("config"); config && !config->truth())
        *config = nullptr;
}

// Gets the raw value, as it may replace it: an empty text becomes null, so that "no cron" has one
// form for occurrences and is_enabled. Values of other kinds pass through unchanged.
void check_cron(Value& cron, Problems& problems)
{
    if (cron == Value(""))
        cron = nullptr;
    else if (cron.is_text() && !is_valid_cron(cron.as_text()))
        problems.add("Invalid cron expression");
}

void check_time_zone(const std::optional<std::string>& zone, Problems& problems)
{
    if (zone && !is_time_zone(*zone))
        problems.add("'" + *zone + "' is no time zone");
}

void empty_is_null(Value& text, Problems&)
{
    if (text == Value(""))
        text = nullptr;
}

// Compares sign by sign with FORM: `h` stands for a hex digit, `v` for one of 8, 9, a and b, and
// the rest for itself. So a third group "4abc" fits and "1abc" doesn't. Capital letters are
// refused.
bool is_uuid4(const std::string& id)
{
    static constexpr std::string_view FORM = "hhhhhhhh-hhhh-4hhh-vhhh-hhhhhhhhhhhh";
    auto fits = [](char sign, char form) {
        bool is_hex = ascii::is_digit(sign) || (sign >= 'a' && sign <= 'f');
        return form == 'h'   ? is_hex
               : form == 'v' ? std::string_view("89ab").find(sign) != std::string_view::npos
                             : sign == form;
    };
    return id.size() == FORM.size() && std::ranges::equal(id, FORM, fits);
}

// Each block has an id of its own; the first one that has it keeps it.
BlockPtr with_own_ids(const BlockPtr& block, std::set<std::string>& seen)
{
    std::vector<BlockPtr> children;
    const std::string& id = block->unique_id();
    bool is_duplicate = seen.contains(id), is_kept = !is_duplicate && id.size() >= SHORTEST_ID;
    std::string own = is_kept ? id : new_unique_id();
    if (!is_kept)
        get_editor_logger("project").debug(fmt::format(
            "Action ID regenerated ({}): {} -> {}", is_duplicate ? "duplicate" : "invalid/missing", id, own));
    // Noted before the children are visited, so where a child bears its parent's id, the child
    // gets the new one.
    seen.insert(own);
    for (const BlockPtr& child : block->children())
        children.push_back(with_own_ids(child, seen));
    // A block is built anew only if its own id or something below it changed; other branches stay
    // the same objects.
    if (is_kept && children == block->children())
        return block;
    return Block::create(block->type(), block->values(), std::move(children), std::move(own));
}

// Copies the entries whose names `is_known` refuses. A value that is no map, such as a null
// schedule, gives an empty map.
ValueMap unknown_in(const Value& stored, auto is_known)
{
    ValueMap unknown;
    if (stored.is_map())
        for (const auto& [name, value] : stored.as_map())
            if (!is_known(name.as_text()))
                unknown.set(name, value);
    return unknown;
}

// What another version has added to a file, under the names of what stands around it.
ValueMap unknown_in(const Value& document)
{
    // "__mapping__" is among them because it stands at the top of files that hold the blocks
    // alone.
    static constexpr std::string_view ENTRIES[]{"id",  "root_action", "schedule", "settings", "vault_entries",
                                                "obj", "__mapping__"};
    // The document still has the former name here, as one_kind_of_schedule doesn't change it
    // there. Were it not counted as known, it would be written again beside "config".
    const auto field_of = [](const RecordType& type) {
        return [&type](const std::string& name) { return type.field(name) || name == FORMER_CONFIG; };
    };
    const Value& schedule = document["schedule"];
    ValueMap of_schedule = unknown_in(schedule, field_of(ScheduleSettings::record_type()));
    of_schedule.set("config", unknown_in(schedule["config"], field_of(CronSchedule::record_type())));
    ValueMap unknown = unknown_in(document, [](const std::string& name) {
        return std::ranges::find(ENTRIES, name) != std::end(ENTRIES);
    });
    unknown.set("schedule", std::move(of_schedule));
    unknown.set("settings", unknown_in(document["settings"], field_of(ScenarioOptions::record_type())));
    return unknown;
}

// Fills gaps only: what `text` already has keeps its value, and where both sides are maps, they
// are merged entry by entry. With {"a": 1, "b": 2} unknown and {"a": 5} written, the result is
// {"a": 5, "b": 2}. If a schedule was removed, its null is no map, and its unknown fields go with
// it.
void add_unknown(const ValueMap& unknown, ValueMap& text)
{
    for (const auto& [name, value] : unknown) {
        Value* known = text.find(name.as_text());
        if (!known)
            text.set(name, value);
        else if (known->is_map() && value.is_map())
            add_unknown(value.as_map(), known->as_map());
    }
}

// Walks through lists and maps and puts the plain text where a key of the vault stood. Keys that
// `texts` doesn't have stay as they are.
void put_back(Value& stored, const HiddenTexts& texts)
{
    if (stored.is(Value::Kind::list))
        for (Value& item : stored.as_list())
            put_back(item, texts);
    if (!stored.is_map())
        return;
    ValueMap& fields = stored.as_map();
    const Value* key = fields.find("vault_key");
    const auto text = key && key->is_text() ? texts.find(key->as_text()) : texts.end();
    if (text != texts.end()) {
        // From here on `key` may not be used, as its entry is gone; `text` points into `texts` and
        // stays valid.
        fields.erase("vault_key");
        fields.set("value", text->second.plain_text());
    }
    for (auto& [name, field] : fields)
        put_back(field, texts);
}

// Where nothing is stored, the scenario begins with a new, empty block.
BlockPtr root_from(Value stored, bool rebuild_lost)
{
    if (!stored.truth())
        return Block::create(action_block());
    const StoredReader reader(std::move(stored));
    BlockPtr root = Block::read(reader.root(), reader, rebuild_lost);
    if (!root->is(action_block()))
        throw ValueError("The scenario doesn't begin with a block that holds others.");
    return root;
}

}

// clang-format off
const RecordType& DateFormat::record_type()
{
    static const RecordType type = RecordBuilder<DateFormat>("DateFormat").field("format", &DateFormat::format).required();
    return type;
}

TARVIK_PLAIN_RECORD(DecimalFormat, format, group_separator)
TARVIK_PLAIN_RECORD(LocaleFormat, datetime, date, decimal)

const RecordType& CronSchedule::record_type()
{
    static const RecordType type = RecordBuilder<CronSchedule>("CronSchedule")
        .field("timezone", &CronSchedule::timezone).check(check_time_zone)
        .field("schedule_type", &CronSchedule::schedule_type)
        .field("cron", &CronSchedule::cron).convert(check_cron)
        .field("day_or", &CronSchedule::day_or);
    return type;
}

const RecordType& ScheduleSettings::record_type()
{
    // The hook has to come before the fields, or a config under its former name would count as
    // unknown and be lost.
    static const RecordType type = RecordBuilder<ScheduleSettings>("ScheduleSettings")
        .before(one_kind_of_schedule)
        .fields(TARVIK_MEMBERS(ScheduleSettings, config, auto_schedule, run_profile));
    return type;
}

const RecordType& ScenarioOptions::record_type()
{
    static const RecordType type = RecordBuilder<ScenarioOptions>("ScenarioSettings")
        .fields(TARVIK_MEMBERS(ScenarioOptions, implicit_wait_timeout, animation_timeout, locale_name, locale_formats))
        .field("scenario_prompt", &ScenarioOptions::scenario_prompt).convert(empty_is_null)
        .field("ai_descriptions", &ScenarioOptions::ai_descriptions)
        .field("ai_before_edits", &ScenarioOptions::ai_before_edits);
    return type;
}
// clang-format on

std::vector<DateTime> CronSchedule::occurrences(const DateTime& start, const DateTime& end, int most) const
{
    // Without a cron expression there are no times, and Python isn't called.
    std::vector<DateTime> times;
    if (!cron)
        return times;
    Value found = PyRef::imported("tarvik_editor.schedule", "occurrences")
                      .call({Value(*cron), timezone ? Value(*timezone) : Value(), Value(day_or), Value(start),
                             Value(end), Value(most)})
                      .value();
    for (const Value& time : found.as_list())
        times.push_back(*time.get_if<DateTime>());
    return times;
}

// The scheduler keeps only schedules that pass this, and then uses `config` and `run_profile`
// without asking again.
bool ScheduleSettings::is_enabled() const
{
    return auto_schedule && config && config->cron && run_profile && !run_profile->empty();
}

// The id made here stays when a file is read that has none.
Scenario::Scenario() : id(uuid4()), root(Block::create(action_block())) {}

std::string to_text(const Scenario& scenario, const HiddenTexts& in_clear)
{
    StoredWriter writer;
    Value root = scenario.root->write(writer);
    // Done while the blocks are still a plain value, before they go into the document.
    if (!in_clear.empty())
        put_back(root, in_clear);
    ValueMap text;
    text.set("id", scenario.id);
    text.set("root_action", writer.document_value(std::move(root)));
    text.set("schedule", scenario.schedule ? to_value(*scenario.schedule, {.json = true}) : Value());
    Value settings = to_value(scenario.settings, {.json = true});
    // Left out when empty, as the vault's entries are below.
    if (scenario.settings.ai_before_edits.empty())
        settings.as_map().erase("ai_before_edits");
    text.set("settings", std::move(settings));
    if (!scenario.vault_entries.empty())
        text.set("vault_entries", ValueList(scenario.vault_entries.begin(), scenario.vault_entries.end()));
    // Comes last, so that what the scenario itself says goes before what was kept from the file.
    add_unknown(scenario.unknown, text);
    return to_json(std::move(text), {.compact = true});
}

Scenario scenario_from(std::string_view text, bool rebuild_lost)
{
    Value document = parse_json(text);
    if (!document.is_map())
        throw ValueError("This is no scenario.");
    Scenario scenario;
    // The first versions stored the blocks alone.
    bool only_blocks =
        !document.as_map().contains("root_action") && document.as_map().contains("__mapping__");
    // A missing id is no error, but one that is there and malformed is.
    if (const Value& id = document["id"]; !id.is_null()) {
        if (!id.is_text() || !is_uuid4(id.as_text()))
            throw ValueError("The scenario has no proper id: " + printed(id));
        scenario.id = id.as_text();
    }
    // The tree is moved out of the document, not copied. A document of blocks alone is copied
    // whole, since it is still read below. One with neither entry gives an empty root.
    scenario.root =
        root_from(only_blocks ? document : std::exchange(document.as_map()["root_action"], {}), rebuild_lost);
    if (const Value& schedule = document["schedule"]; !schedule.is_null())
        scenario.schedule = from_value<ScheduleSettings>(schedule, "the schedule");
    if (const Value& settings = document["settings"]; !settings.is_null())
        scenario.settings = from_value<ScenarioOptions>(settings, "the scenario's settings");
    if (const Value& entries = document["vault_entries"]; entries.is(Value::Kind::list))
        for (const Value& entry : entries.as_list())
            if (entry.is_text())
                scenario.vault_entries.push_back(entry.as_text());
    scenario.unknown = unknown_in(document);
    // Without `rebuild_lost` the ids stay as stored, even if two are the same.
    if (rebuild_lost) {
        std::set<std::string> seen;
        scenario.root = with_own_ids(scenario.root, seen);
    }
    return scenario;
}

// Whatever goes wrong inside becomes a ValueError: the translated sentence with the file's name,
// an empty line, then the cause.
Scenario scenario_of(const std::filesystem::path& file, std::string_view content)
{
    try {
        return scenario_from(content, true);
    } catch (const std::exception& error) {
        const QString text =
            fill(T("ProjectManager", "'{}' can't be opened: it is no scenario, or a part of it is lost."),
                 {file.string()});
        throw ValueError(text.toStdString() + "\n\n" + error.what());
    }
}

// The file is read before scenario_of begins, so errors of reading come through as they are.
Scenario load_scenario(const std::filesystem::path& file)
{
    return scenario_of(file, read_document(file));
}

// No hidden texts are passed on, so keys of the vault are written as keys.
void save_scenario(const std::filesystem::path& file, const Scenario& scenario)
{
    write_file(file, to_text(scenario));
}

}
