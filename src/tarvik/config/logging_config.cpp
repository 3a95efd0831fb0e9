#include "tarvik/config/logging_config.h"

#include "tarvik/config/field_rules.h"

namespace tarvik {

using namespace config_rules;

// clang-format off
const RecordType& LoggingBufferConfig::record_type()
{
    static const std::string SECTION = "logging-buffer";
    static const RecordType type = RecordBuilder<LoggingBufferConfig>("LoggingBufferConfig")
        .fields(TARVIK_MEMBERS(LoggingBufferConfig, image_enabled))
        .fields(TARVIK_MEMBERS(LoggingBufferConfig, image_limit)).min(1)
        .fields(TARVIK_MEMBERS(LoggingBufferConfig, text_enabled))
        .fields(TARVIK_MEMBERS(LoggingBufferConfig, text_limit)).min(1)
        .renamed("image_enable", "image_enabled", renamed_warning("image_enable", SECTION, "image_enabled"))
        .renamed("text_enable", "text_enabled", renamed_warning("text_enable", SECTION, "text_enabled"));
    return type;
}

const RecordType& LoggingGenerateImageConfig::record_type()
{
    static const RecordType type = RecordBuilder<LoggingGenerateImageConfig>("LoggingGenerateImageConfig")
        .fields(TARVIK_MEMBERS(LoggingGenerateImageConfig, enabled))
        .fields(TARVIK_MEMBERS(LoggingGenerateImageConfig, last_n_images)).min(0)
        .renamed("enable", "enabled", renamed_warning("enable", "logging-generate-image", "enabled"));
    return type;
}

const RecordType& LoggingStatsConfig::record_type()
{
    static const RecordType type = RecordBuilder<LoggingStatsConfig>("LoggingStatsConfig")
        .fields(TARVIK_MEMBERS(LoggingStatsConfig, retention_days)).min(0)
        .fields(TARVIK_MEMBERS(LoggingStatsConfig, retention_disk_size))
            .convert(disk_size("retention_disk_size", 5'000'000'000)).written_as(written_disk_size);
    return type;
}

const RecordType& LoggingUploadServerConfig::record_type()
{
    static const RecordType type = RecordBuilder<LoggingUploadServerConfig>("LoggingUploadServerConfig")
        .fields(TARVIK_MEMBERS(LoggingUploadServerConfig, hostname)).convert(http_url())
        .before(hostname_from_api_url("logging-upload-server"));
    return type;
}

const RecordType& LoggingConfig::record_type()
{
    static const RecordType type = RecordBuilder<LoggingConfig>("LoggingConfig")
        .fields(TARVIK_MEMBERS(LoggingConfig, logging_levels, log_folder, log_to_file, log_images, log_compression))
        .fields(TARVIK_MEMBERS(LoggingConfig, max_disk_size))
            .convert(disk_size("max_disk_size", 20'000'000'000)).written_as(written_disk_size)
        .fields(TARVIK_MEMBERS(LoggingConfig, max_number_of_logs)).min(0)
        .fields(TARVIK_MEMBERS(LoggingConfig, buffer, generate_images, stats, upload_server));
    return type;
}
// clang-format on

}
