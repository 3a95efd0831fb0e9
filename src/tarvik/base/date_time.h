#pragma once

#include <chrono>
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace tarvik {

using Duration = std::chrono::microseconds;

struct Date
{
    int year = 1970;
    int month = 1;
    int day = 1;

    auto operator<=>(const Date&) const = default;
};

struct TimeZone
{
    std::string name = "UTC"; // IANA name

    bool operator==(const TimeZone&) const = default;
};

// A wall-clock time with the offset it was taken at. Without an offset it is a time "as written",
// which names no instant.
class DateTime
{
public:
    struct Fields
    {
        int year = 1970, month = 1, day = 1;
        int hour = 0, minute = 0, second = 0, microsecond = 0;
    };

    DateTime() = default;
    // Throws ValueError for a time that no calendar has.
    explicit DateTime(const Fields& wall_clock, std::optional<std::chrono::seconds> utc_offset = {},
                      std::string zone = {});

    static DateTime from_unix(std::chrono::microseconds since_1970, std::chrono::seconds utc_offset = {},
                              std::string zone = {});
    static DateTime now_utc();
    static DateTime now_local();

    Fields fields() const;
    Date date() const;
    bool has_offset() const { return offset_.has_value(); }
    std::optional<std::chrono::seconds> utc_offset() const { return offset_; }
    const std::string& zone() const { return zone_; } // IANA name, where it is known

    // Microseconds since 1970 in UTC. A time without offset counts as UTC.
    std::chrono::microseconds unix_time() const { return wall_ - offset_.value_or(std::chrono::seconds(0)); }

    DateTime in_zone(const TimeZone& zone) const;
    DateTime at_offset(std::chrono::seconds utc_offset) const;
    DateTime in_local_zone() const;
    // The same wall-clock time, read as one of that zone.
    DateTime as_in(const TimeZone& zone) const;
    DateTime as_local() const;

    DateTime operator+(Duration span) const;
    DateTime operator-(Duration span) const { return *this + -span; }
    Duration operator-(const DateTime& earlier) const { return unix_time() - earlier.unix_time(); }

    bool operator==(const DateTime& other) const
    {
        return has_offset() == other.has_offset() && unix_time() == other.unix_time();
    }
    std::weak_ordering operator<=>(const DateTime& other) const { return unix_time() <=> other.unix_time(); }

private:
    std::chrono::microseconds wall_{0};
    std::optional<std::chrono::seconds> offset_;
    std::string zone_;
};

std::optional<Duration> duration_of(double seconds); // nothing when a Duration cannot hold so many

bool is_time_zone(const std::string& name);

// ISO 8601: "2026-12-31", "2026-12-31T11:50:00.250000+01:00", "P1DT2H3.5S".
std::string iso_text(const Date& date);
std::string iso_text(const DateTime& time);
std::string iso_text(Duration duration);

// Throw ValueError that quotes the text.
Date parse_date(std::string_view text);
DateTime parse_date_time(std::string_view text);
Duration parse_duration(std::string_view text);

// The directives %Y %y %m %d %H %M %S %f %z %%; everything else is copied.
std::string format_time(const DateTime& time, std::string_view pattern);
DateTime parse_time(std::string_view text,
                    std::string_view pattern); // throws ValueError that quotes the text

}
