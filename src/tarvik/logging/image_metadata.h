#pragma once

#include "tarvik/logging/image_methods.h"

namespace tarvik::logging {

// What one log record adds to a screenshot.
struct ImageLogRecord
{
    std::string logger_name;
    std::string logger_level;
    std::string logger_message;
    std::vector<ImageMethod> image_methods;
    std::string robot_id;

    static const RecordType& record_type();
};

// A line of the file that lies beside each screenshot of a run.
struct ImageMetadataLog
{
    std::string image_hash;
    std::string timestamp;
    std::string tarvik_version;
    ImageLogRecord log_record;

    std::string line() const;
    // Throws ValidationError; the subject names the file in it.
    static ImageMetadataLog from_line(std::string_view line, const std::string& subject = {});
    static const RecordType& record_type();
};

}
