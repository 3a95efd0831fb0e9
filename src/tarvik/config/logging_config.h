#pragma once

#include "tarvik/constants/environment.h"
#include "tarvik/constants/run_folder.h"
#include "tarvik/record/record.h"

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

namespace tarvik {

// How many of the newest lines and pictures stay in memory.
struct LoggingBufferConfig : RemembersGiven
{
    bool image_enabled = true;
    int image_limit = 10;
    bool text_enabled = true;
    int text_limit = 200;

    static const RecordType& record_type();
};

// The annotated pictures that a run leaves at its end.
struct LoggingGenerateImageConfig : RemembersGiven
{
    bool enabled = !runtime_environment().in_docker();
    std::optional<int> last_n_images = runtime_environment().in_docker() ? std::optional(20) : std::nullopt;

    static const RecordType& record_type();
};

struct LoggingStatsConfig : RemembersGiven
{
    int retention_days = 90;
    std::int64_t retention_disk_size = 0; // bytes; 0 = unlimited

    static const RecordType& record_type();
};

// The server that takes a run's log when a script hands it out.
struct LoggingUploadServerConfig : RemembersGiven
{
    std::string hostname = "http://localhost:6400/";

    static const RecordType& record_type();
};

struct LoggingConfig : RemembersGiven
{
    Mapping<std::string> logging_levels; // by logger name
    std::filesystem::path log_folder = std::filesystem::path(DEFAULT_LOGS_FOLDER).parent_path();
    bool log_to_file = true;
    bool log_images = true;
    bool log_compression = false;
    std::int64_t max_disk_size = 0; // bytes; 0 = unlimited
    int max_number_of_logs = 0;     // 0 = unlimited
    LoggingBufferConfig buffer;
    LoggingGenerateImageConfig generate_images;
    LoggingStatsConfig stats;
    LoggingUploadServerConfig upload_server;

    static const RecordType& record_type();
};

}
