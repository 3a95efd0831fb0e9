#include "tarvik/config/logging_config.h"

#include "tarvik/config/field_rules.h"

namespace tarvik {

using namespace config_rules;

// clang-format off
const RecordType& LoggingBufferConfig::record_type()
{
    static const std::string SECTION = "logging-buffer";
    static const RecordType type = RecordBuilder<LoggingBufferConfig>(
        "LoggingBufferConfig", "The newest part of the log, kept in memory.")
        .fields(TARVIK_MEMBERS(LoggingBufferConfig, image_enabled)).doc("whether to keep pictures")
        .fields(TARVIK_MEMBERS(LoggingBufferConfig, image_limit)).min(1).doc("how many of them")
        .fields(TARVIK_MEMBERS(LoggingBufferConfig, text_enabled)).doc("whether to keep lines")
        .fields(TARVIK_MEMBERS(LoggingBufferConfig, text_limit)).min(1).doc("how many of them")
        .renamed("image_enable", "image_enabled", renamed_warning("image_enable", SECTION, "image_enabled"))
        .renamed("text_enable", "text_enabled", renamed_warning("text_enable", SECTION, "text_enabled"));
    return type;
}

const RecordType& LoggingGenerateImageConfig::record_type()
{
    static const RecordType type = RecordBuilder<LoggingGenerateImageConfig>(
        "LoggingGenerateImageConfig", "The annotated pictures that a run leaves at its end.")
        .fields(TARVIK_MEMBERS(LoggingGenerateImageConfig, enabled))
            .doc("whether to draw them; in Docker, not by default")
        .fields(TARVIK_MEMBERS(LoggingGenerateImageConfig, last_n_images)).min(0)
            .doc("only so many, the newest; nothing = all, in Docker 20 by default")
        .renamed("enable", "enabled", renamed_warning("enable", "logging-generate-image", "enabled"));
    return type;
}

const RecordType& LoggingStatsConfig::record_type()
{
    static const RecordType type = RecordBuilder<LoggingStatsConfig>(
        "LoggingStatsConfig", "The statistics of former runs.")
        .fields(TARVIK_MEMBERS(LoggingStatsConfig, retention_days)).min(0).doc("how long to keep them")
        .fields(TARVIK_MEMBERS(LoggingStatsConfig, retention_disk_size))
            .convert(disk_size("retention_disk_size", 5'000'000'000)).written_as(written_disk_size)
            .doc("how much of them to keep, such as 5GB; 0 = all, which becomes 5GB in Docker");
    return type;
}

const RecordType& LoggingUploadServerConfig::record_type()
{
    static const RecordType type = RecordBuilder<LoggingUploadServerConfig>(
        "LoggingUploadServerConfig", "The server that takes a run's log when a script hands it out.")
        .fields(TARVIK_MEMBERS(LoggingUploadServerConfig, hostname)).convert(http_url())
            .doc("its address, with http or https")
        .before(hostname_from_api_url("logging-upload-server"));
    return type;
}

const RecordType& LoggingConfig::record_type()
{
    static const RecordType type = RecordBuilder<LoggingConfig>(
        "LoggingConfig", "The log that every run leaves in a folder of its own.")
        .fields(TARVIK_MEMBERS(LoggingConfig, logging_levels))
            .doc("from which level on each logger writes, such as `{tarvik: debug}`")
        .fields(TARVIK_MEMBERS(LoggingConfig, log_folder)).doc("the folder above those of the runs")
        .fields(TARVIK_MEMBERS(LoggingConfig, log_to_file)).doc("whether to write the lines to files")
        .fields(TARVIK_MEMBERS(LoggingConfig, log_images)).doc("whether to save pictures of the screen")
        .fields(TARVIK_MEMBERS(LoggingConfig, log_compression)).doc("whether to pack the folder at the end of the run")
        .fields(TARVIK_MEMBERS(LoggingConfig, max_disk_size))
            .convert(disk_size("max_disk_size", 20'000'000'000)).written_as(written_disk_size)
            .doc("how much the logs may take, such as 20GB: the oldest runs go first, then the oldest pictures and lines "
                 "of the run that goes on; 0 = no limit, which becomes 20GB in Docker")
        .fields(TARVIK_MEMBERS(LoggingConfig, max_number_of_logs)).min(0)
            .doc("how many runs are kept, the newest; 0 = all")
        .fields(TARVIK_MEMBERS(LoggingConfig, buffer, generate_images, stats, upload_server));
    return type;
}
// clang-format on

}
