#pragma once

#include "tarvik/config/logging_config.h"
#include "tarvik/logging/run_logs.h"

#include <filesystem>
#include <mutex>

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

    // How much a text file may grow before it asks again whether there is room; 0 = without end.
    std::uintmax_t text_step() const { return max_disk_size_ / 40; }
    // Whether the limit is reached although no other run is left to delete.
    bool is_full();
    // For the pictures that are drawn at the end; 0 = no limit.
    std::uintmax_t drawn_pictures_share() const;
    std::string limit() const; // "logger.max_disk_size (20.00 GB)"

private:
    std::uintmax_t screenshots_share() const { return max_disk_size_ / 3; }
    void trim_others(std::uintmax_t free) const;
    std::uintmax_t used() const;
    void trim_screenshots();
    std::filesystem::path screenshots() const;

    const std::vector<std::filesystem::path> log_folders_;
    const std::filesystem::path run_folder_;
    const std::uintmax_t max_disk_size_;
    const int max_number_of_logs_;
    const RunInUse in_use_;
    mutable std::mutex mutex_; // several handlers may need room at once
    std::uintmax_t grown_ = 0; // since it was trimmed
    bool warned_ = false;
};

}
