#pragma once

#include "editor/core/archive/log_source.h"

namespace tarvik::editor {

// The log of a script, from the folder of its run. Throws FileNotFoundError where it holds no log.
LogContext load_folder_log(const std::filesystem::path& folder, const FolderOptions& options);

}
