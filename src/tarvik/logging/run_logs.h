#pragma once

#include "tarvik/base/date_time.h"

#include <cstdint>
#include <filesystem>
#include <vector>

namespace tarvik {

// When a run was. A folder whose name does not tell counts by its last change, a vanished one as the oldest.
DateTime get_date_from_run_folder_name(const std::filesystem::path& run_folder);

struct RunLogLimits // 0 = no limit
{
    std::int64_t max_disk_size = 0; // bytes
    int max_number_of_logs = 0;
    int max_days_old = 0;
};

// Deletes the oldest run folders and archives: the newest one that breaks a limit and all before it. Runs
// that still go on count, but stay. Other files that begin with "run-" are somebody else's.
void trim_run_logs(const std::vector<std::filesystem::path>& log_folders, const RunLogLimits& limits);

// What all run folders and archives take, in bytes.
std::uintmax_t size_of_run_logs(const std::vector<std::filesystem::path>& log_folders);

// Marks the folder of a run that goes on, for all processes of the machine.
class RunInUse
{
public:
    explicit RunInUse(const std::filesystem::path& run_folder);
    ~RunInUse();
    RunInUse(const RunInUse&) = delete;
    RunInUse& operator=(const RunInUse&) = delete;

private:
    const int folder_; // the system forgets its lock with the process
};

}
