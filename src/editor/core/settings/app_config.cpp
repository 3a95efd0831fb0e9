#include "editor/core/settings/app_config.h"

#include "editor/core/log/editor_log.h"
#include "tarvik/base/drafts.h"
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
                section[name] = Value(*value);
                settings.erase(name);
            }
        settings["general"] = std::move(section);
    },
    [](ValueMap& settings, bool) { general(settings, "find_timeout") = 30; },
    [](ValueMap& settings, bool) {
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
    if (!value.is_map() || !usual.is_map())
        return value == usual ? Value() : value;
    ValueMap kept;
    for (const auto& [name, content] : value.as_map()) {
        const Value* same = usual.as_map().find_key(name);
        Value rest = same ? without_defaults(content, *same) : content;
        if (!rest.is_null())
            kept.set(name, std::move(rest));
    }
    return kept.empty() ? Value() : Value(std::move(kept));
}

// Into what a file holds goes only what differs between the two; the rest of the file stays.
void take_over_changes(ValueMap& file, const ValueMap& before, const ValueMap& now)
{
    const auto take_over = [&file](const std::string& name, const Value* old, const Value* value) {
        if (old && value && *old == *value)
            return;
        const auto is_section = [](const Value* content) { return !content || content->is_map(); };
        if (is_section(old) && is_section(value)) {
            Value& section = file[name];
            if (!section.is_map())
                section = ValueMap();
            take_over_changes(section.as_map(), old ? old->as_map() : ValueMap(),
                              value ? value->as_map() : ValueMap());
            if (value || !section.as_map().empty())
                return;
        }
        if (value)
            file[name] = *value;
        else
            file.erase(name);
    };
    for (const auto& [key, value] : now)
        take_over(key.as_text(), before.find_key(key), &value);
    for (const auto& [key, old] : before)
        if (!now.find_key(key))
            take_over(key.as_text(), &old, nullptr);
}

// Without what everybody has.
ValueMap own_values(const GeneralConfig& general)
{
    Value own = without_defaults(to_value(general), to_value(GeneralConfig()));
    return own.is_map() ? own.as_map() : ValueMap();
}

ValueMap as_stored(const ConfigModel& data)
{
    return {{"version", data.version},
            {"recent_files", ValueList(data.recent_files.begin(), data.recent_files.end())},
            {"general", own_values(data.general)}};
}

ValueMap section_of(const ValueMap& settings)
{
    const Value* general = settings.find("general");
    return general && general->is_map() ? general->as_map() : ValueMap();
}

std::vector<std::string> recent_files_in(const ValueMap& settings)
{
    std::vector<std::string> files;
    if (const Value* stored = settings.find("recent_files"); stored && stored->is_list())
        for (const Value& path : stored->as_list())
            files.push_back(path.as_text());
    return files;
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
    auto version = stored.is(Value::Kind::integer) ? static_cast<std::size_t>(stored.as_integer()) : 0;
    const bool is_old = version < UPGRADES.size();
    for (; version < UPGRADES.size(); ++version) {
        UPGRADES[version](settings, looks_dark);
        settings["version"] = static_cast<int>(version) + 1;
    }
    return is_old;
}

AppConfig::AppConfig(std::filesystem::path folder) : folder_(std::move(folder))
{
    ValueMap settings = stored();
    const bool is_old = upgrade_settings(settings, false);
    data_.version = static_cast<int>(settings.find("version")->as_integer());
    data_.recent_files = recent_files_in(settings);
    if (const Value* section = settings.find("general"); section && !section->is_null())
        data_.general = from_value<GeneralConfig>(*section, (folder_ / SETTINGS_FILE).string());
    data_.tarvik = load_default_config({}, folder_ / TARVIK_FILE);
    if (is_old)
        save(as_stored(data_));
}

int AppConfig::update(ConfigModel data)
{
    int found = changes_of_general(data_.general, data.general);
    if (!(data_.tarvik == data.tarvik))
        found |= changes::TARVIK | changes::RESTART_REQUIRED;
    if (found == changes::NONE)
        return found;
    if (found & changes::TARVIK)
        save_tarvik(data.tarvik);
    if (found & ~(changes::TARVIK | changes::RESTART_REQUIRED)) {
        ValueMap settings = stored();
        ValueMap general = section_of(settings);
        take_over_changes(general, own_values(data_.general), own_values(data.general));
        settings["general"] = std::move(general);
        save(std::move(settings));
    }
    data_.general = std::move(data.general);
    data_.tarvik = std::move(data.tarvik);
    get_editor_logger("config").info("Config changed: " + std::to_string(found));
    Q_EMIT config_data_changed(found);
    return found;
}

void AppConfig::add_recent_file(const std::string& path)
{
    change_recent_files([&](std::vector<std::string>& files) {
        std::erase(files, path);
        files.insert(files.begin(), path);
    });
}

void AppConfig::remove_recent_file(const std::string& path)
{
    change_recent_files([&](std::vector<std::string>& files) { std::erase(files, path); });
}

void AppConfig::change_recent_files(const std::function<void(std::vector<std::string>&)>& change)
{
    ValueMap settings = stored();
    std::vector<std::string> files = recent_files_in(settings);
    change(files);
    settings["recent_files"] = ValueList(files.begin(), files.end());
    save(std::move(settings));
    data_.recent_files = std::move(files);
    Q_EMIT config_data_changed(changes::RECENT_FILES);
}

// Another editor may have written there since this one has begun, so only what was changed here is replaced.
ValueMap AppConfig::stored() const
{
    const std::filesystem::path file = folder_ / SETTINGS_FILE;
    const Value settings = std::filesystem::exists(file) ? load_config_yaml(file) : Value();
    return settings.is_map() ? settings.as_map() : as_stored(data_);
}

void AppConfig::save(ValueMap settings) const
{
    create_private_folder(folder_);
    for (const char* name : {"recent_files", "general"})
        if (const Value* value = settings.find(name); value && !value->truth())
            settings.erase(name);
    write_file(folder_ / SETTINGS_FILE, to_yaml(settings, {.sort_keys = true}));
    remove_old_drafts(folder_ / SETTINGS_FILE);
}

void AppConfig::save_tarvik(const TarvikConfig& config) const
{
    const std::filesystem::path file = folder_ / TARVIK_FILE;
    create_private_folder(folder_);
    const Value stored = std::filesystem::exists(file) ? load_config_yaml(file) : Value();
    ValueMap document = stored.is_map() ? stored.as_map() : ValueMap();
    take_over_changes(document, to_value(data_.tarvik, {.json = true}).as_map(),
                      to_value(config, {.json = true}).as_map());
    save_config_yaml(file, document);
}

}
