/*
 * Keeps the disk use of a run in bounds by deleting other runs through trim_run_logs and then the
 * oldest screenshots of its own run. Reported growth triggers this now and then, while is_full and
 * drawn_pictures_share measure the folders anew. The run's own folder is locked from construction
 * on, so a trim passes it over.
 */
#include "tarvik/logging/run_space.h"

#include "tarvik/base/files.h"
#include "tarvik/config/disk_size.h"
#include "tarvik/constants/run_folder.h"
#include "tarvik/logging/logger.h"
#include "tarvik/logging/metadata_files.h"

#include <algorithm>

namespace tarvik::logging {

RunSpace::RunSpace(const LoggingConfig& config, std::filesystem::path run_folder)
    : log_folders_{std::filesystem::absolute(config.log_folder),
                   std::filesystem::absolute(get_runs_folder(config.log_folder))},
      run_folder_(std::move(run_folder)), max_disk_size_(static_cast<std::uintmax_t>(config.max_disk_size)),
      max_number_of_logs_(config.max_number_of_logs), in_use_(run_folder_)
{
}

void RunSpace::trim_others(std::uintmax_t free) const
{
    std::lock_guard lock(mutex_);
    // Room is made by lowering the limit: 1000 with 100 free trims to 900. Without a limit, 0
    // minus free wraps and turns negative in the cast, which again means no limit.
    trim_run_logs(log_folders_, {.max_disk_size = static_cast<std::int64_t>(max_disk_size_ - free),
                                 .max_number_of_logs = max_number_of_logs_});
}

void RunSpace::trim(std::uintmax_t free)
{
    trim_others(free);
    if (max_disk_size_ > 0)
        trim_screenshots();
}

bool RunSpace::grew_by(std::uintmax_t bytes)
{
    // A trim looks at every file, so it makes room for a while. The texts grow meanwhile too.
    if (max_disk_size_ == 0 || (grown_ += bytes) < max_disk_size_ / 20)
        return false;
    // With a limit of 1000, 50 written bytes lead here, and the other runs are trimmed to a total
    // of 900.
    grown_ = 0;
    trim(max_disk_size_ / 10);
    return true;
}

bool RunSpace::is_full()
{
    // At the end each screenshot is drawn once more.
    std::uintmax_t wanted =
        max_disk_size_ / 10 + std::min(screenshots_share(), calculate_size(screenshots()));
    trim_others(wanted);
    return used() + wanted > max_disk_size_;
}

std::uintmax_t RunSpace::drawn_pictures_share() const
{
    if (max_disk_size_ == 0)
        return 0;
    // Of a limit of 300 with 250 used, 50 remain. With 400 used the result is 1, because 0 would
    // mean no limit.
    return std::min(max_disk_size_ / 3, max_disk_size_ - std::min(used(), max_disk_size_ - 1));
}

std::uintmax_t RunSpace::used() const
{
    // Adding the run folder when it stands in a log folder would count it twice.
    bool stands_elsewhere = std::ranges::count(log_folders_, run_folder_.parent_path()) == 0;
    return size_of_run_logs(log_folders_) + (stands_elsewhere ? calculate_size(run_folder_) : 0);
}

std::string RunSpace::limit() const
{
    return "logger.max_disk_size (" + format_byte_size(static_cast<std::int64_t>(max_disk_size_)) + ")";
}

std::filesystem::path RunSpace::screenshots() const
{
    return ScriptRunFolderHierarchy(run_folder_).image_metadata_folder();
}

void RunSpace::trim_screenshots()
{
    if (!std::filesystem::exists(screenshots()))
        return;
    const auto newest_first = find_metadata_files(screenshots(), {}, {}, 0);
    std::uintmax_t size = 0;
    for (const MetadataFile& lines : newest_first) {
        auto screenshot = std::filesystem::path(lines.path).replace_extension(".png");
        size += calculate_size(lines.path) + calculate_size(screenshot);
        // The newest screenshot stays even if it alone exceeds the share. It is told by its
        // address, so the loop must go by reference.
        if (size <= screenshots_share() || &lines == &newest_first.front())
            continue;
        if (!std::exchange(warned_, true))
            get_logger().warning("The screenshots of this run take a third of " + limit() +
                                 ", so the oldest ones are deleted from now on.");
        // The lines file goes last, since the search finds the pair by it.
        remove_path(screenshot);
        remove_path(lines.path);
    }
}

}
