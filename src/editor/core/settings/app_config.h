#pragma once

#include "editor/core/project/scenario.h"
#include "editor/core/settings/storage.h"
#include "tarvik/config/tarvik_config.h"

#include <QObject>

#include <functional>

namespace tarvik::editor {

// What a change of the settings concerns.
namespace changes {
enum ConfigChangeType
{
    NONE = 0,
    RESTART_REQUIRED = 1,
    DEFAULT_PROJECT_DIRECTORY = 2,
    RECENT_FILES = 4,
    THEME = 8,
    TARVIK = 16,
    FORMATTING = 32,
    OTHER = 64,
};
}

#define EDITOR_STYLE_THEMES(X) X(SYSTEM, "system") X(LIGHT, "light") X(DARK, "dark")
TARVIK_TEXT_ENUMERATION(StyleTheme, EDITOR_STYLE_THEMES)

#define EDITOR_TOOLBAR_STYLES(X)                                                                             \
    X(TEXT_ONLY, "text_only") X(ICON_ONLY, "icon_only") X(ICON_WITH_TEXT, "icon_with_text")
TARVIK_TEXT_ENUMERATION(ToolbarIconTextVisibility, EDITOR_TOOLBAR_STYLES)

#define EDITOR_AUTO_LOAD_OPTIONS(X) X(ASK, "Ask") X(ALWAYS, "Always") X(NEVER, "Never")
TARVIK_TEXT_ENUMERATION(AutoLoadVariableOptions, EDITOR_AUTO_LOAD_OPTIONS)

struct GeneralConfig
{
    std::string default_projects_location = default_projects_folder().string();
    StyleTheme style_theme = StyleTheme::SYSTEM;
    int find_timeout = 300; // a new installation stores 30
    int animation_timeout = 30;
    bool always_show_additional_options = false;
    AutoLoadVariableOptions auto_load_cycle_iterable = AutoLoadVariableOptions::ASK;
    ToolbarIconTextVisibility toolbar_icon_visibility = ToolbarIconTextVisibility::ICON_WITH_TEXT;
    double wait_after_timeout = 0.2;
    std::string default_scenario_locale;
    LocaleFormat default_scenario_formats;

    static const RecordType& record_type();
};

struct ConfigModel
{
    int version = 0;
    std::vector<std::string> recent_files; // the last one first
    GeneralConfig general;
    TarvikConfig tarvik; // in a file of its own, which the runtime reads too
};

// The editor's settings. Files of older versions are brought up to date when they are read.
class AppConfig final : public QObject
{
    Q_OBJECT

public:
    explicit AppConfig(std::filesystem::path folder = storage().editor);

    const ConfigModel& data() const { return data_; }
    const std::filesystem::path& folder() const { return folder_; }

    // Stores what differs, and tells what it concerns; several at once are added up. Nothing happens when
    // nothing differs.
    int update(ConfigModel data);
    void add_recent_file(const std::string& path);
    void remove_recent_file(const std::string& path);

Q_SIGNALS:
    void config_data_changed(int changes);

private:
    void change_recent_files(const std::function<void(std::vector<std::string>&)>& change);
    ValueMap stored() const;
    void save(ValueMap settings) const;
    void save_tarvik(const TarvikConfig& config) const;

    const std::filesystem::path folder_;
    ConfigModel data_;
};

// Brings the mapping of a settings file to the present version; whether anything changed.
bool upgrade_settings(ValueMap& settings, bool looks_dark);

}
