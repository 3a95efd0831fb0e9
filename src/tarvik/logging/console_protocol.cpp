/*
 * Writes log records and Markdown texts as framed lines of JSON. Both take the same way:
 * message_text() makes the JSON and hides markers in it, and write_frame() puts the real markers
 * around it and flushes. The handler writes to the stream it was given, the Markdown function
 * straight to standard error, past loggers and levels.
 */
#include "tarvik/logging/console_protocol.h"

#include "tarvik/base/host.h"
#include "tarvik/base/text.h"
#include "tarvik/constants/utils.h"
#include "tarvik/record/json.h"

#include <filesystem>
#include <fmt/format.h>
#include <iostream>
#include <unistd.h>

namespace tarvik::logging {

namespace {

// One line of ASCII. A marker inside a text, which may come from any screen or mail, would end the frame
// early, so its bracket is written as an escape.
std::string message_text(std::string_view key, Value content)
{
    std::string text = to_json(ValueMap{{key, std::move(content)}}, {.ascii = true});
    for (std::string_view marker : {LoggingConstants::MSG_PREFIX, LoggingConstants::MSG_SUFFIX})
        text = replace_all(std::move(text), marker, "\\u005b" + std::string(marker.substr(1)));
    return text;
}

void write_frame(std::ostream& stream, const std::string& message)
{
    // In one piece, so that frames never mix.
    stream << fmt::format("{}{}{}\n", LoggingConstants::MSG_PREFIX, message, LoggingConstants::MSG_SUFFIX)
           << std::flush;
}

}

std::string JSONSerializedStreamHandler::serialize_record(const LogRecord& record)
{
    std::filesystem::path source = record.where.file;
    double created = std::chrono::duration<double>(record.created.unix_time()).count();
    // The keys are those of a LogRecord in Python's logging, with the step fields added. The
    // message is complete, hence no "args".
    ValueMap log = {
        {"name", record.name},
        {"msg", record.message},
        {"args", nullptr},
        {"levelname", level_name(record.level)},
        {"levelno", record.level},
        {"pathname", source.string()},
        {"filename", source.filename().string()},
        {"module", source.stem().string()},
        {"lineno", record.where.number},
        {"funcName", record.where.function},
        {"created", created},
        {"msecs", record.created.fields().microsecond / 1000},
        {"process", getpid()},
        {"processName", host().process_name()},
        {"exc_info", nullptr},
        {"exc_text", record.exception_text.empty() ? Value() : Value(record.exception_text)},
        {"step_name", record.step_name},
        {"step_id", record.step_id},
        {"step_run_id", record.step_run_id},
    };
    // Without a robot the key is left out, not set to null.
    if (record.robot_id)
        log["robot_id"] = *record.robot_id;
    // Extras come last and never replace a field: an extra called "name" is dropped, and so is
    // "robot_id" once it is set above.
    for (const auto& [key, value] : record.extra)
        if (!log.find_key(key))
            log.set(key, value);
    return message_text(LoggingConstants::LOG_KEY, std::move(log));
}

void JSONSerializedStreamHandler::emit(const LogRecord& record)
{
    write_frame(stream_, serialize_record(record));
}

}

namespace tarvik {

void log_prefect_markdown_text(const std::string& markdown_text)
{
    logging::write_frame(std::cerr, logging::message_text(LoggingConstants::MARKDOWN_KEY, markdown_text));
}

}
