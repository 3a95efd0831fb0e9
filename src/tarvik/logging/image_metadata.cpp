/*
 * Defines how the lines beside a screenshot are written and read back. The two record types list
 * the fields by name, and line() and from_line() convert through them.
 */
#include "tarvik/logging/image_metadata.h"

#include "tarvik/record/json.h"

namespace tarvik::logging {

// clang-format off
const RecordType& ImageLogRecord::record_type()
{
    static const RecordType type = RecordBuilder<ImageLogRecord>("ImageLogRecord")
        .field("logger_name", &ImageLogRecord::logger_name)
        .field("logger_level", &ImageLogRecord::logger_level)
        .field("logger_message", &ImageLogRecord::logger_message).also("message")
        .field("image_methods", &ImageLogRecord::image_methods)
        .field("robot_id", &ImageLogRecord::robot_id);
    return type;
}

const RecordType& ImageMetadataLog::record_type()
{
    static const RecordType type = RecordBuilder<ImageMetadataLog>("ImageMetadataLog")
        .field("image_hash", &ImageMetadataLog::image_hash).required()
        .field("timestamp", &ImageMetadataLog::timestamp).required()
        .field("tarvik_version", &ImageMetadataLog::tarvik_version).required()
        .field("log_record", &ImageMetadataLog::log_record);
    return type;
}
// clang-format on

std::string ImageMetadataLog::line() const
{
    // The inner call gives the object's text and the outer one quotes and escapes it, so a line
    // break in a message cannot split the line.
    return tarvik::to_json(Value(to_json(*this))) + "\n"; // readers expect the object's text as a JSON string
}

ImageMetadataLog ImageMetadataLog::from_line(std::string_view line, const std::string& subject)
{
    Value content = parse_json(line);
    // A string holds the object's text and is parsed a second time; a plain object is used as it
    // is.
    if (content.is_text())
        content = parse_json(content.as_text());
    return from_value<ImageMetadataLog>(content, subject);
}

}
