#pragma once

#include "editor/core/archive/run_archive.h"

#include <functional>
#include <opencv2/core/mat.hpp>
#include <string>
#include <vector>

namespace tarvik::editor {

// One row of the log viewer.
struct LogRow
{
    std::string time, level, logger_name, msg;
    std::string image; // the id of the screenshot that shows what it tells of, or nothing
    std::vector<logging::ImageMethod> annotation; // what is to be drawn on it
    std::string robot_id, step_id, line_info;     // from folders only
    std::string block_id;                         // of the block that was at work; from archives only

    bool has_traceback() const;
    std::string summary() const; // the message in one line: of a traceback, what went wrong
};

// What the log viewer shows of one run: of the editor, from its archive, or of a script, from the folder in
// which the runtime logged. Never changes, so any thread may read it.
struct LogContext
{
    BlockPtr root_action; // null for a script
    ScenarioRunProperties properties;
    bool contains_unrecognized_data = false; // see ScenarioRunStorage
    std::vector<LogRow> records;
    std::vector<std::string> ordered_images; // ids
    using GetImage = std::function<cv::Mat(const std::string& id)>;
    GetImage get_image; // read when it is shown; empty where it cannot be
};

struct FolderOptions
{
    bool generate_images = false;  // with their drawings, which takes its time
    std::size_t last_n_images = 0; // 0 = all
};

// Opens an archive or a folder. Throws OSError or ValueError for what is neither.
LogContext load_log_source(const std::filesystem::path& path, const LoadProgress& progress = {},
                           const FolderOptions& options = {});

}
