#pragma once

#include "tarvik/logging/logger.h"

#include <filesystem>

namespace tarvik::editor {

struct LogFileOptions
{
    int max_logs_kept = 4; // of earlier starts; 0 = one file for all of them
    int level = log_level::DEBUG;
    bool log_to_console = false;
};

// From now on the editor's log goes to this file, which begins anew with each start: the last one's becomes
// editor.1.log, the one before it editor.2.log... Throws when the folder or the files refuse that.
void setup_logging(const std::filesystem::path& file, const LogFileOptions& options = {});

}
