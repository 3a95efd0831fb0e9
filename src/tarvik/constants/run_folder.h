#pragma once

#include "tarvik/record/record.h"

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace tarvik {

// The log folder holds one folder per run below runs/, with the run's texts and pictures, and one of the same
// name below stats/, with its numbers.
inline constexpr std::string_view DEFAULT_LOGS_FOLDER = "logs/";
inline constexpr std::string_view RUNS_FOLDER = "runs/";
inline constexpr std::string_view STATS_FOLDER = "stats/";
inline constexpr std::string_view IMAGES_FOLDER = "images/";
inline constexpr std::string_view IMAGES_METADATA_FOLDER = "images_metadata/";
inline constexpr std::string_view VIDEO_FOLDER = "videos/";
inline constexpr std::string_view ERROR_ANALYSIS_FOLDER = "error_analysis/";
inline constexpr std::string_view METRICS_JSON_FILE = "metrics.json";
inline constexpr std::string_view STEPS_JSON_FILE = "steps.json";
inline constexpr std::string_view TEXT_LOG_FILE_FORMAT = "log_{0}.txt";

struct RunFolderConstants
{
    static constexpr std::string_view FOLDER_PREFIX = "run";
    static constexpr std::string_view NAME_DELIMITER = "--";
    static constexpr std::string_view DATETIME_FORMAT_WITH_TIMEZONE = "%Y_%m_%d-%H_%M_%S_%f_%z";
    static constexpr std::string_view DATETIME_FORMAT = "%Y_%m_%d-%H_%M_%S"; // read, not written
    static constexpr std::string_view OLD_NAME_DELIMITER = "-";
    static constexpr std::string_view OLD_DATETIME_FORMAT = "%Y_%m_%d-%H_%M_%S";
    static constexpr std::string_view GLOB_WILDCARD = "run-*"; // the folders of both forms
};

bool has_run_folder_name(const std::filesystem::path& path); // as GLOB_WILDCARD says

std::filesystem::path get_runs_folder(const std::filesystem::path& log_folder);
std::filesystem::path get_stats_folder(const std::filesystem::path& log_folder);
std::filesystem::path get_stats_run_folder(const std::filesystem::path& log_folder,
                                           const std::string& run_folder_name);
std::filesystem::path get_stats_run_metrics_file(const std::filesystem::path& stats_run_folder);
std::filesystem::path get_stats_run_steps_file(const std::filesystem::path& stats_run_folder);

// What the name of a run's folder tells. Nothing here touches the disk.
struct LogRunFolder
{
    DateTime date;
    std::string script_name;
    std::string run_id;
    int run_index = 0; // above 0 where a run needed several folders
    std::filesystem::path root_folder;

    // run--2024_03_15-14_05_09_123456_+0100--invoices--9f0c...--1; without what is empty or 0
    std::string name() const;
    std::filesystem::path full_path() const { return root_folder / name(); }

    // Reads current names and those of old versions. Throws ValueError for every other one.
    static LogRunFolder from_path(const std::filesystem::path& path);
    static const RecordType& record_type();
};

// Throws TypeError for a time without a zone, which cannot be compared with those of logs.
void require_time_zone(const DateTime& time);

// The run folders of a script and a time, in the order of their paths. Other folders are left out.
std::vector<LogRunFolder> filter_run_folders(const std::optional<DateTime>& s_date,
                                             const std::optional<DateTime>& e_date,
                                             const std::optional<std::string>& script_name,
                                             std::vector<std::filesystem::path> run_folders);

// The places inside one run folder.
class ScriptRunFolderHierarchy
{
public:
    explicit ScriptRunFolderHierarchy(std::filesystem::path root_folder);
    // For a folder of this run that does not exist yet. The caller creates it.
    static ScriptRunFolderHierarchy generate_new(const std::filesystem::path& log_folder);

    const std::filesystem::path& root_folder() const { return root_folder_; }
    std::string name() const { return root_folder_.filename().string(); }
    std::filesystem::path text_logs_file(const std::string& file_name) const;
    std::filesystem::path image_folder() const;
    std::filesystem::path image_metadata_folder() const;
    std::filesystem::path video_folder() const;
    std::filesystem::path error_analysis_folder() const;

private:
    std::filesystem::path root_folder_;
};

}
