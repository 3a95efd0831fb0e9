/*
 * Turns log records into lines of text, and their times into text at one fixed offset. The
 * constructor of PreFormatter takes the format parts to pieces once; format() then looks up the
 * named fields, pads them and joins them, with asctime going through the TimezoneFormatter. The
 * three factory functions differ only in the list of parts they pass on.
 */
#include "tarvik/logging/format.h"

#include "tarvik/base/errors.h"

#include <algorithm>
#include <charconv>
#include <fmt/format.h>

namespace tarvik::logging {

namespace {

std::size_t count_characters(std::string_view text)
{
    // UTF-8 continuation bytes have the form 10xxxxxx and are not counted, so "ü" with its bytes
    // C3 BC is one character and columns stay aligned.
    return static_cast<std::size_t>(
        std::ranges::count_if(text, [](char c) { return (static_cast<unsigned char>(c) & 0xC0) != 0x80; }));
}

}

std::string TimezoneFormatter::format_time(const DateTime& time) const
{
    DateTime shown = time.at_offset(offset_);
    if (!pattern_.empty())
        return tarvik::format_time(shown, pattern_);
    std::string offset = tarvik::format_time(shown, "%z");
    // An offset of +0200 is cut after three characters to give +02:00.
    return fmt::format("{}.{:03}{}:{}", tarvik::format_time(shown, "%Y-%m-%d %H:%M:%S"),
                       shown.fields().microsecond / 1000, offset.substr(0, 3), offset.substr(3));
}

DateTime TimezoneFormatter::deformat_time(std::string_view text, std::string_view pattern)
{
    if (pattern.empty())
        return parse_date_time(text);
    DateTime time = parse_time(text, pattern);
    return time.has_offset() ? time.in_local_zone() : time.as_local();
}

PreFormatter::PreFormatter(std::span<const char* const> parts, std::string_view separator,
                           TimezoneFormatter times)
    : times_(std::move(times))
{
    for (std::string_view part : parts) {
        auto start = part.find("%("), end = part.find(')');
        if (start == part.npos || end == part.npos || end + 1 == part.size())
            throw ValueError(
                fmt::format("'{}' is no field of a log format; write for example '%(name)50s'.", part));
        // For "ln %(lineno)3d" start is 3 and end is 11, which gives the text "ln " and the field
        // "lineno". The separator goes in front of every part but the first.
        Piece piece{std::string(pieces_.empty() ? "" : separator) + std::string(part.substr(0, start)),
                    std::string(part.substr(start + 2, end - start - 2))};
        // Reading stops at the first character that is no digit: "3d" gives 3, while "s" alone
        // leaves the width at 0, so nothing is padded.
        std::from_chars(part.data() + end + 1, part.data() + part.size(), piece.width);
        pieces_.push_back(std::move(piece));
    }
}

std::string PreFormatter::format(const LogRecord& record) const
{
    std::string line;
    for (const Piece& piece : pieces_) {
        std::string content = field(piece.field, record);
        line += piece.text;
        // The smaller value is subtracted because the unsigned difference would wrap around for
        // content wider than its column, which is written in full. "INFO" in a width of 7 gets
        // three spaces.
        line.append(piece.width - std::min(piece.width, count_characters(content)), ' ');
        line += content;
    }
    if (!record.exception_text.empty())
        line += "\n" + record.exception_text;
    return line;
}

std::string PreFormatter::field(const std::string& name, const LogRecord& record) const
{
    if (name == "message")
        return record.message;
    if (name == "asctime")
        return times_.format_time(record.created);
    if (name == "robot_id")
        return record.robot_id.value_or("");
    if (name == "levelname")
        return level_name(record.level);
    if (name == "name")
        return record.name;
    if (name == "lineno")
        return std::to_string(record.where.number);
    if (name == "step_run_id")
        return record.step_run_id;
    if (name == "step_id")
        return record.step_id;
    if (name == "step_name")
        return record.step_name;
    // Other names are looked up among the record's extra values; a missing one gives an empty
    // field rather than an error.
    const Value* extra = record.extra.find(name);
    return !extra ? "" : extra->is_text() ? extra->as_text() : printed(*extra);
}

PreFormatter info_formatter(UtcOffset offset)
{
    return {INFO_FORMATTER_FORMATS, FORMATTER_SEPARATOR, TimezoneFormatter(offset)};
}

PreFormatter error_formatter(UtcOffset offset)
{
    return {ERROR_FORMATTER_FORMATS, FORMATTER_SEPARATOR, TimezoneFormatter(offset)};
}

PreFormatter debug_formatter(UtcOffset offset)
{
    return {DEBUG_FORMATTER_FORMATS, FORMATTER_SEPARATOR, TimezoneFormatter(offset)};
}

std::string image_timestamp(const LogRecord& record, UtcOffset offset)
{
    DateTime time = record.created.at_offset(offset);
    return format_time(time, TIMESTAMP_FORMAT) + fmt::format("-{:03}", time.fields().microsecond / 1000);
}

}
