#pragma once

#include "cli/log/frames.h"
#include "tarvik/base/date_time.h"

#include <functional>
#include <string>

// Finds the errors in the log of a run, and gathers what led to each of them.
namespace tarvik::cli {

struct ErrorBlock
{
    std::vector<std::string> logs; // with their line ends; the error is the last one
    std::vector<std::string> traceback;
    DateTime start, end; // of the first record, and of the error
};

// Reads a run's debug log line by line. A block reaches back as far as the window and the memory for lines.
void find_errors(const std::filesystem::path& debug_log, Duration window,
                 const std::function<void(const ErrorBlock&)>& take);

// Where a run keeps what was logged with its screenshots.
std::filesystem::path metadata_folder_of(const std::filesystem::path& run_folder);

struct LogAnalyzer
{
    Duration window = std::chrono::minutes(15);
    bool save_images = false, save_metadata = false, save_video = false;
    bool is_low_quality = false;
    bool is_forced = false; // also where an earlier analysis is at hand

    // Gives the folders of the errors, in their order.
    std::vector<std::filesystem::path> process(const std::filesystem::path& run_folder) const;

private:
    void save(const ErrorBlock& block, const std::filesystem::path& metadata_folder,
              const std::filesystem::path& folder) const;
};

}
