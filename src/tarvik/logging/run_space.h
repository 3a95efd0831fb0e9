#pragma once

#include "tarvik/config/logging_config.h"
#include "tarvik/logging/run_logs.h"

#include <filesystem>

namespace tarvik::logging {

// Keeps the logs within `logger.max_disk_size` and `logger.max_number_of_logs` while a run writes more of
// them.
class RunSpace
{
public:
    RunSpace(const LoggingConfig& config, std::filesystem::path run_folder);

    // Deletes the oldest runs beyond the limits, so that as much as `free` fits in, and the oldest
    // screenshots of this run beyond their share.
    void trim(std::uintmax_t free = 0);
    // Screenshots of that size were written. Trims now and then; true when it did.
    bool grew_by(std::uintmax_t bytes);

    // The shares of a run that has reached the limit; 0 = no limit.
    std::uintmax_t text_file_share() const { return max_disk_size_ / 40; }
    std::uintmax_t screenshots_share() const { return max_disk_size_ / 3; }
    std::uintmax_t drawn_pictures_share() const { return max_disk_size_ / 3; }

private:
    void trim_screenshots();

    const std::vector<std::filesystem::path> log_folders_;
    const std::filesystem::path run_folder_;
    const std::uintmax_t max_disk_size_;
    const int max_number_of_logs_;
    const RunInUse in_use_;
    std::uintmax_t grown_ = 0; // since it was trimmed
    bool warned_ = false;
};

}
