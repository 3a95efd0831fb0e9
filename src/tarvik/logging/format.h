#pragma once

#include "tarvik/logging/constants.h"
#include "tarvik/logging/logger.h"

#include <chrono>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace tarvik::logging {

using UtcOffset = std::chrono::seconds;

// Writes record times at one offset, so that a run's lines stay comparable when daylight saving changes.
class TimezoneFormatter
{
public:
    // Without a pattern: 2024-10-17 01:05:23.123+02:00
    explicit TimezoneFormatter(UtcOffset offset = {}, std::string pattern = {})
        : offset_(offset), pattern_(std::move(pattern))
    {
    }

    std::string format_time(const DateTime& time) const;

    // Reads such a text back. What a pattern leaves without an offset is local time.
    static DateTime deformat_time(std::string_view text, std::string_view pattern = {});

private:
    UtcOffset offset_;
    std::string pattern_;
};

// Writes a record as a line of text, from parts such as "%(levelname)7s" or "ln %(lineno)3d": a field's name
// and the width to which it is filled up from the left. An error's trace follows on lines of its own.
class PreFormatter
{
public:
    PreFormatter(std::span<const char* const> parts, std::string_view separator, TimezoneFormatter times);

    std::string format(const LogRecord& record) const;

private:
    struct Piece
    {
        std::string text; // in front of the field
        std::string field;
        std::size_t width = 0;
    };

    std::string field(const std::string& name, const LogRecord& record) const;

    std::vector<Piece> pieces_;
    TimezoneFormatter times_;
};

PreFormatter info_formatter(UtcOffset offset);
PreFormatter error_formatter(UtcOffset offset);
PreFormatter debug_formatter(UtcOffset offset);

// 2024-10-17_01-05-23-007, with which the names of image logs begin.
std::string image_timestamp(const LogRecord& record, UtcOffset offset);

}
