#pragma once

#include "tarvik/config/tarvik_config.h"

namespace tarvik::editor {

// The runtime's settings for the robots of the editor: what the user's file says, but for what the editor
// must decide itself, such as where logs go.
TarvikConfig runtime_config(const std::filesystem::path& file);

}
