/*
 * Loads the editor's settings from a folder, brings them to the present version, and writes back
 * what differs from the defaults. The constructor reads the file, runs the upgrades that it lacks
 * and saves if there were some; later changes go through update or the methods for recent files,
 * which save before they emit the signal. The runtime's configuration has a file of its own, into
 * which only changed entries are merged.
 */
#include "editor/core/settings/app_config.h"

#include "editor/core/log/editor_log.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/files.h"
#include "tarvik/base/private_folder.h"
#include "tarvik/base/text.h"
#include "tarvik/config/load.h"
#include "tarvik/record/yaml.h"

#include <array>

namespace tarvik::editor {

namespace {

constexpr const char *SETTINGS_FILE = "config.yaml", *TARVIK_FILE = "tarvik-config.yaml";

using Upgrade = void (*)(ValueMap& settings, bool looks_dark);

// Gives a reference into settings, adding the section and the entry if they are missing. A
// "general" that is no mapping is replaced by an empty one.
Value& general(ValueMap& settings, std::string_view name)
{
    Value& section = settings["general"];
    if (!section.is_map())
        section = ValueMap();
    return section.as_map()[name];
}

// Number n brings a file of version n - 1 to version n.
constexpr std::array<Upgrade, 10> UPGRADES{
    [](ValueMap& settings, bool) {
        settings["default_projects_location"] = default_projects_folder().string();
        settings["recent_files"] = ValueList();
    },
    [](ValueMap& settings, bool looks_dark) { settings["style_theme"] = looks_dark ? "dark" : "light"; },
    [](ValueMap& settings, bool) {
        ValueMap section;
        for (const char* name : {"default_projects_location", "style_theme"})
            if (const Value* value = settings.find(name)) {
                // Has to be copied before the erase, after which value no longer points to an
                // entry.
                section[name] = Value(*value);
                settings.erase(name);
            }
        settings["general"] = std::move(section);
    },
    [](ValueMap& settings, bool) { general(settings, "find_timeout") = 30; },
    [](ValueMap& settings, bool) {
        // The right side is evaluated first and makes a copy, so adding the new entry on the left
        // can't disturb the value it comes from.
        general(settings, "animation_timeout") = Value(general(settings, "find_timeout"));
    },
    [](ValueMap& settings, bool) { general(settings, "always_show_additional_options") = false; },
    [](ValueMap& settings, bool) { general(settings, "auto_load_cycle_iterable") = "Ask"; },
    [](ValueMap& settings, bool) { general(settings, "wait_after_timeout") = 0.2; },
    [](ValueMap& settings, bool) {
        general(settings, "default_scenario_locale") = "";
        general(settings, "default_scenario_formats") = to_value(LocaleFormat());
    },
    [](ValueMap& settings, bool) { general(settings, "style_theme") = "system"; },
};

// What differs from the values that everybody has; null when nothing does.
Value without_defaults(const Value& value, const Value& usual)
{
    // Only mappings are compared entry by entry. A list that differs in one element is kept whole.
    if (!value.is_map() || !usual.is_map())
        return value == usual ? Value() : value;
    ValueMap kept;
    for (const auto& [name, content] : value.as_map()) {
        const Value* same = usual.as_map().find_key(name);
        Value rest = same ? without_defaults(content, *same) : content;
        if (!rest.is_null())
            kept.set(name, std::move(rest));
    }
    // An empty section turns into null, so the caller one level up leaves it out as well.
    return kept.empty() ? Value() : Value(std::move(kept));
}

// Into what a file holds goes only what differs between the two; the rest of the file stays.
void take_over_changes(ValueMap& file, const ValueMap& before, const ValueMap& now)
{
    // With before {a: 1, b: 2}, now {a: 1, b: 3} and a file {a: 9, c: 4}, the file becomes {a: 9,
    // b: 3, c: 4}: a didn't change between the two, so the file's own 9 stays, and c is in
    // neither.
    for (const auto& [key, value] : now) {
        const std::string& name = key.as_text();
        const Value* old = before.find(name);
        if (old && *old == value)
            continue;
        if (!old || !old->is_map() || !value.is_map())
            file[name] = value;
        else {
            // The file may lack the section or hold something else there, as it needn't agree with
            // before.
            Value& section = file[name];
            if (!section.is_map())
                section = ValueMap();
            take_over_changes(section.as_map(), old->as_map(), value.as_map());
        }
    }
    for (const auto& [key, value] : before)
        if (!now.find_key(key))
            file.erase(key.as_text());
}

int changes_of_general(const GeneralConfig& a, const GeneralConfig& b)
{
    using namespace changes;
    int found = NONE;
    if (a.default_projects_location != b.default_projects_location)
        found |= DEFAULT_PROJECT_DIRECTORY;
    if (a.style_theme != b.style_theme || a.toolbar_icon_visibility != b.toolbar_icon_visibility)
        found |= THEME;
    if (a.default_scenario_locale != b.default_scenario_locale ||
        !(a.default_scenario_formats == b.default_scenario_formats))
        found |= FORMATTING;
    GeneralConfig rest = b; // without what was looked at above
    rest.default_projects_location = a.default_projects_location;
    rest.style_theme = a.style_theme;
    rest.toolbar_icon_visibility = a.toolbar_icon_visibility;
    rest.default_scenario_locale = a.default_scenario_locale;
    rest.default_scenario_formats = a.default_scenario_formats;
    // A field without a check of its own above ends up here. A new find_timeout alone gives OTHER,
    // 64; together with a new theme the result is 8 + 64 = 72.
    if (!GeneralConfig::record_type().equal(&a, &rest))
        found |= OTHER;
    return found;
}

}

TARVIK_PLAIN_RECORD(GeneralConfig, default_projects_location, style_theme, find_timeout, animation_timeout,
                    always_show_additional_options, auto_load_cycle_iterable, toolbar_icon_visibility,
                    wait_after_timeout, default_scenario_locale, default_scenario_formats)

bool upgrade_settings(ValueMap& settings, bool looks_dark)
{
    const Value& stored = settings["version"];
    // A missing version, or one that isn't an integer, counts as 0, so all upgrades run.
    auto version = stored.is(Value::Kind::integer) ? static_cast<std::size_t>(stored.as_integer()) : 0;
    const bool is_old = version < UPGRADES.size();
    for (; version < UPGRADES.size(); ++version) {
        // The index is the version to start from: a file of version 9 runs only UPGRADES[9] and
        // becomes version 10. New upgrades must therefore go to the end of the array. A file with
        // a higher version is left as it is.
        UPGRADES[version](settings, looks_dark);
        settings["version"] = static_cast<int>(version) + 1;
    }
    return is_old;
}

AppConfig::AppConfig(std::filesystem::path folder) : folder_(std::move(folder))
{
    const std::filesystem::path file = folder_ / SETTINGS_FILE;
    // Without a file the settings start empty and pass through all upgrades, which is how a new
    // installation gets its first values.
    Value stored = std::filesystem::exists(file) ? load_config_yaml(file) : Value();
    ValueMap settings = stored.is_map() ? stored.as_map() : ValueMap();
    // The false has no lasting effect: a file old enough for the upgrade that reads it also gets
    // the last one, which sets the theme to "system".
    bool upgraded = upgrade_settings(settings, false);

    data_.version = static_cast<int>(settings["version"].as_integer());
    if (const Value& files = settings["recent_files"]; files.is_list())
        for (const Value& path : files.as_list())
            data_.recent_files.push_back(path.as_text());
    if (const Value& section = settings["general"]; !section.is_null())
        data_.general = from_value<GeneralConfig>(section, file.string());
    data_.tarvik = load_default_config({}, folder_ / TARVIK_FILE);
    if (upgraded)
        save();
}

int AppConfig::update(ConfigModel data)
{
    int found = changes_of_general(data_.general, data.general);
    if (!(data_.tarvik == data.tarvik))
        found |= changes::TARVIK | changes::RESTART_REQUIRED;
    if (found == changes::NONE)
        return found;
    // Must run before data_ is replaced, because save_tarvik finds the changes by comparing data_
    // with the new configuration.
    if (found & changes::TARVIK)
        save_tarvik(data.tarvik);
    // The caller's version and recent files are ignored, so a dialog that worked on an older copy
    // can't undo files added meanwhile.
    data.version = data_.version;
    data.recent_files = data_.recent_files;
    data_ = std::move(data);
    save();
    get_editor_logger("config").info("Config changed: " + std::to_string(found));
    // Comes after data_ is replaced and saved, so that receivers read the new values.
    Q_EMIT config_data_changed(found);
    return found;
}

void AppConfig::add_recent_file(const std::string& path)
{
    // Erasing first keeps each path once: adding b to [a, b] gives [b, a].
    std::erase(data_.recent_files, path);
    data_.recent_files.insert(data_.recent_files.begin(), path);
    save();
    Q_EMIT config_data_changed(changes::RECENT_FILES);
}

void AppConfig::remove_recent_file(const std::string& path)
{
    std::erase(data_.recent_files, path);
    save();
    Q_EMIT config_data_changed(changes::RECENT_FILES);
}

void AppConfig::save() const
{
    create_private_folder(folder_);
    ValueMap settings{{"version", data_.version}};
    if (!data_.recent_files.empty())
        settings["recent_files"] = ValueList(data_.recent_files.begin(), data_.recent_files.end());
    // After the upgrades of a new installation both timeouts are 30. find_timeout is written, as
    // its default is 300; animation_timeout isn't, as its default is 30.
    if (Value general = without_defaults(to_value(data_.general), to_value(GeneralConfig()));
        !general.is_null())
        settings["general"] = std::move(general);
    write_file(folder_ / SETTINGS_FILE, to_yaml(settings, {.sort_keys = true}));
}

void AppConfig::save_tarvik(const TarvikConfig& config) const
{
    const std::filesystem::path file = folder_ / TARVIK_FILE;
    create_private_folder(folder_);
    // The file is read again instead of being built from data_, so entries that the editor's
    // configuration doesn't contain survive.
    const Value stored = std::filesystem::exists(file) ? load_config_yaml(file) : Value();
    ValueMap document = stored.is_map() ? stored.as_map() : ValueMap();
    take_over_changes(document, to_value(data_.tarvik, {.json = true}).as_map(),
                      to_value(config, {.json = true}).as_map());
    save_config_yaml(file, document);
}

}
