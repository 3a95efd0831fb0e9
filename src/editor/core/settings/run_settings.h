#pragma once

#include "editor/core/export/generation_context.h"
#include "editor/core/project/scenario.h"
#include "editor/core/settings/app_config.h"

namespace tarvik::editor {

// What a run of the scenario, or a script made of it, is given. Only scheduled runs have time-outs of the
// scenario's own.
ScenarioSettings run_settings(const ScenarioOptions& scenario, const GeneralConfig& general,
                              const std::string& locale_of_editor, bool is_scheduled = false);

}
