/*
 * Finds the run folders and zip archives in several log folders, measures them and deletes old
 * ones beyond the limits. Trimming gathers them in one list, sorts it newest first and finds the
 * first position that breaks a limit; from there on it removes what no process has marked. The
 * mark is an flock on the folder: RunInUse holds a shared one for its lifetime, and the trim
 * probes with an exclusive one.
 */
#include "tarvik/logging/run_logs.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/host.h"
#include "tarvik/constants/run_folder.h"

#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace tarvik {

namespace {

struct RunLog
{
    std::filesystem::path path;
    DateTime date;
};

bool is_archive(const std::filesystem::path& path)
{
    return path.extension() == ".zip";
}

DateTime last_change(const std::filesystem::path& path)
{
    std::error_code gone;
    auto time = std::filesystem::last_write_time(path, gone);
    // Year 1 sorts behind real dates, so a log that vanished meanwhile lands at the old end of the
    // list.
    if (gone)
        return DateTime(DateTime::Fields{.year = 1, .month = 1, .day = 1}, std::chrono::seconds(0));
    auto since_1970 = std::chrono::file_clock::to_sys(time).time_since_epoch();
    return DateTime::from_unix(std::chrono::duration_cast<std::chrono::microseconds>(since_1970))
        .in_local_zone();
}

std::vector<RunLog> run_logs_in(const std::filesystem::path& folder)
{
    std::vector<RunLog> logs;
    std::error_code ignored;
    // A folder that cannot be opened gives an empty range here, thus no logs instead of an
    // exception.
    for (const auto& entry : std::filesystem::directory_iterator(folder, ignored)) {
        if (has_run_folder_name(entry.path()) && (entry.is_directory(ignored) || is_archive(entry.path())))
            logs.push_back({entry.path(), get_date_from_run_folder_name(entry.path())});
    }
    return logs;
}

int whole_days_since(const DateTime& date)
{
    // Rounds down: 47 hours are 1 day, and a date in the future gives a negative number, which
    // breaks no limit.
    return static_cast<int>(std::chrono::floor<std::chrono::days>(DateTime::now_utc() - date).count());
}

// The position of the newest log that breaks a limit.
std::size_t first_to_delete(const std::vector<RunLog>& newest_first, const RunLogLimits& limits)
{
    std::int64_t size = 0;
    for (std::size_t i = 0; i < newest_first.size(); ++i) {
        if (limits.max_number_of_logs > 0 && i >= static_cast<std::size_t>(limits.max_number_of_logs))
            return i;
        // The sum grows only while a disk limit is set. With sizes 4, 4 and 4 and a limit of 10,
        // the third makes 12, so position 2 is returned.
        if (limits.max_disk_size > 0 &&
            (size += static_cast<std::int64_t>(calculate_size(newest_first[i].path))) > limits.max_disk_size)
            return i;
        if (limits.max_days_old > 0 && whole_days_since(newest_first[i].date) >= limits.max_days_old)
            return i;
    }
    return newest_first.size();
}

int open_folder(const std::filesystem::path& path)
{
    return open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
}

bool is_in_use(const std::filesystem::path& run)
{
    int folder = open_folder(run);
    if (folder < 0) // an archive
        return false;
    // flock belongs to the open file description, not to the process, so this also notices a
    // RunInUse of the same process. LOCK_NB keeps it from waiting for the run to end.
    bool locked = flock(folder, LOCK_EX | LOCK_NB) < 0 && errno == EWOULDBLOCK;
    close(folder);
    return locked;
}

}

DateTime get_date_from_run_folder_name(const std::filesystem::path& run_folder)
{
    try {
        auto name = is_archive(run_folder) ? run_folder.stem() : run_folder;
        return LogRunFolder::from_path(name).date;
    } catch (const ValueError&) {
        warn("Unable to parse date from run folder: " + run_folder.string());
        return last_change(run_folder);
    }
}

void trim_run_logs(const std::vector<std::filesystem::path>& log_folders, const RunLogLimits& limits)
{
    if (limits.max_disk_size <= 0 && limits.max_number_of_logs <= 0 && limits.max_days_old <= 0)
        return;
    std::vector<RunLog> logs;
    for (const auto& folder : log_folders)
        std::ranges::move(run_logs_in(folder), std::back_inserter(logs));
    std::ranges::stable_sort(logs, std::greater(), &RunLog::date);

    for (std::size_t i = first_to_delete(logs, limits); i < logs.size(); ++i) {
        if (is_in_use(logs[i].path))
            continue;
        try {
            // One that cannot be removed is reported, and the older ones still get their turn.
            remove_path(logs[i].path);
        } catch (const std::filesystem::filesystem_error& error) {
            warn("Old run log '" + logs[i].path.string() + "' was not deleted: " + error.code().message());
        }
    }
}

std::uintmax_t size_of_run_logs(const std::vector<std::filesystem::path>& log_folders)
{
    std::uintmax_t size = 0;
    for (const auto& folder : log_folders)
        for (const RunLog& log : run_logs_in(folder))
            size += calculate_size(log.path);
    return size;
}

RunInUse::RunInUse(const std::filesystem::path& run_folder) : folder_(open_folder(run_folder))
{
    flock(folder_, LOCK_SH);
}

RunInUse::~RunInUse()
{
    close(folder_);
}

}
