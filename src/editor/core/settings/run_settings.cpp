#include "editor/core/settings/run_settings.h"

namespace tarvik::editor {

ScenarioSettings run_settings(const ScenarioOptions& scenario, const GeneralConfig& general,
                              const std::string& locale_of_editor, bool is_scheduled)
{
    ScenarioSettings settings{.locale_name = scenario.locale_name.value_or(""),
                              .animation_timeout = general.animation_timeout,
                              .implicit_wait_timeout = general.find_timeout};
    if (settings.locale_name.empty())
        settings.locale_name = general.default_scenario_locale;
    if (settings.locale_name.empty())
        settings.locale_name = locale_of_editor;
    if (scenario.locale_formats)
        settings.locale_formats = to_value(*scenario.locale_formats).as_map();
    if (is_scheduled) {
        settings.animation_timeout = scenario.animation_timeout.value_or(settings.animation_timeout);
        settings.implicit_wait_timeout =
            scenario.implicit_wait_timeout.value_or(settings.implicit_wait_timeout);
    }
    return settings;
}

}
