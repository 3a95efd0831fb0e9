/*
 * Converts dates, times and durations to text and back, and moves times between zones. A DateTime
 * stores the wall-clock reading, and its instant is that reading minus the offset. Zone changes
 * therefore go through unix_time() and from_unix(), which adds the new offset. The date and time
 * parsers let a Scanner consume the text from the left and must check at the end that nothing is
 * left over. Named zones come from the date library, the local zone from the C library.
 */
#include "tarvik/base/date_time.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/errors.h"

#include <charconv>
#include <cmath>
#include <ctime>
#include <date/tz.h>
#include <fmt/format.h>

namespace tarvik {

using namespace std::chrono;

namespace {

// Reads the pieces of a fixed-form text from the left.
class Scanner
{
public:
    explicit Scanner(std::string_view text) : left_(text) {}

    bool take(char c)
    {
        if (left_.empty() || left_.front() != c)
            return false;
        left_.remove_prefix(1);
        return true;
    }

    // Consumes nothing unless all the digits are there, so a caller can try two digits first and
    // then one.
    std::optional<int> digits(std::size_t count)
    {
        if (left_.size() < count)
            return {};
        int number = 0;
        for (char c : left_.substr(0, count)) {
            if (c < '0' || c > '9')
                return {};
            number = number * 10 + (c - '0');
        }
        left_.remove_prefix(count);
        return number;
    }

    // The digits behind a decimal point as microseconds; more than six are cut.
    std::optional<int> fraction()
    {
        int number = 0, count = 0;
        // Digits after the sixth are still consumed, so that what follows them can be read:
        // 1234567 gives 123456.
        for (; !left_.empty() && ascii::is_digit(left_.front()); left_.remove_prefix(1), ++count)
            if (count < 6)
                number = number * 10 + (left_.front() - '0');
        // Fills up to six places: "25" leaves number 25 and count 2, and four more factors of ten
        // make 250000 microseconds.
        for (int i = count; i < 6; ++i)
            number *= 10;
        return count > 0 ? std::optional(number) : std::nullopt;
    }

    bool done() const { return left_.empty(); }

private:
    std::string_view left_;
};

std::optional<Date> scan_date(Scanner& scan)
{
    auto year = scan.digits(4);
    if (!year || !scan.take('-'))
        return {};
    auto month = scan.digits(2);
    if (!month || !scan.take('-'))
        return {};
    auto day = scan.digits(2);
    if (!day)
        return {};
    std::chrono::year_month_day date{std::chrono::year(*year), std::chrono::month(*month),
                                     std::chrono::day(*day)};
    // ok() refuses days such as February 30. The calendar of std::chrono does have a year 0, so
    // that needs its own test.
    if (!date.ok() || *year < 1)
        return {};
    return Date{*year, *month, *day};
}

// Reads Z, +01, +0100 or +01:00, with seconds allowed behind a further colon. Without a sign there
// is no offset, and the result is empty.
std::optional<seconds> scan_offset(Scanner& scan)
{
    if (scan.take('Z') || scan.take('z'))
        return seconds(0);
    int sign = scan.take('+') ? 1 : scan.take('-') ? -1 : 0;
    auto hour = sign != 0 ? scan.digits(2) : std::nullopt;
    if (!hour)
        return {};
    int minute = 0, second = 0;
    bool colon = scan.take(':');
    // Minutes may be missing, as in +01, but not once a colon has announced them.
    if (auto read = scan.digits(2))
        minute = *read;
    else if (colon)
        return {};
    // A colon without two digits behind it becomes 99, which the range check below refuses.
    if (scan.take(':'))
        second = scan.digits(2).value_or(99);
    if (*hour > 23 || minute > 59 || second > 59)
        return {};
    // The sign holds for the whole sum: -01:30 is -(3600 + 1800) = -5400 seconds.
    return sign * (hours(*hour) + minutes(minute) + seconds(second));
}

// Splits the absolute value, because dividing a negative count would put a minus into each part:
// -5400 gives 5400 / 3600 = 1 and 5400 / 60 % 60 = 30, so "-01:30". Seconds appear only when they
// are not zero.
std::string offset_text(seconds offset, std::string_view separator)
{
    auto size = std::abs(offset.count());
    std::string text =
        fmt::format("{}{:02}{}{:02}", offset.count() < 0 ? '-' : '+', size / 3600, separator, size / 60 % 60);
    if (size % 60 != 0)
        text += fmt::format("{}{:02}", separator, size % 60);
    return text;
}

const date::time_zone* find_zone(const std::string& name)
{
    try {
        return date::locate_zone(name);
    } catch (const std::runtime_error&) {
        throw ValueError("There is no time zone '" + name + "'.");
    }
}

}

DateTime::DateTime(const Fields& f, std::optional<seconds> utc_offset, std::string zone)
    : offset_(utc_offset), zone_(std::move(zone))
{
    year_month_day day{std::chrono::year(f.year), std::chrono::month(static_cast<unsigned>(f.month)),
                       std::chrono::day(static_cast<unsigned>(f.day))};
    // The calendar's types keep one byte of a day or month, and two of a year.
    bool is_cut = int(day.year()) != f.year || f.month > 12 || f.day > 31;
    if (is_cut || !day.ok() || f.hour < 0 || f.hour > 23 || f.minute < 0 || f.minute > 59 || f.second < 0 ||
        f.second > 59 || f.microsecond < 0 || f.microsecond > 999'999)
        throw ValueError(fmt::format("There is no time {}-{:02}-{:02} {:02}:{:02}:{:02}.", f.year, f.month,
                                     f.day, f.hour, f.minute, f.second));
    // Counts from 1970-01-01 00:00 on the wall clock itself; the offset is not applied here. For
    // 01:00 on that day at +01:00, wall_ is one hour and unix_time() is 0.
    wall_ = sys_days(day).time_since_epoch() + hours(f.hour) + minutes(f.minute) + seconds(f.second) +
            microseconds(f.microsecond);
}

// Adds the offset that unix_time() subtracts, so the instant is kept. The zone name is stored
// without a lookup; the caller must see that it fits the offset.
DateTime DateTime::from_unix(microseconds since_1970, seconds utc_offset, std::string zone)
{
    DateTime time;
    time.wall_ = since_1970 + utc_offset;
    time.offset_ = utc_offset;
    time.zone_ = std::move(zone);
    return time;
}

DateTime DateTime::now_utc()
{
    return from_unix(duration_cast<microseconds>(system_clock::now().time_since_epoch()), seconds(0), "UTC");
}

DateTime DateTime::now_local()
{
    return now_utc().in_local_zone();
}

DateTime::Fields DateTime::fields() const
{
    // Rounds down, not toward zero, for times before 1970: one microsecond before the epoch is day
    // -1 with 23:59:59.999999 left, where truncation would give day 0 and a negative time of day.
    auto days = floor<std::chrono::days>(wall_);
    year_month_day day{sys_days(days)};
    hh_mm_ss time(wall_ - days);
    return {static_cast<int>(day.year()),
            static_cast<int>(static_cast<unsigned>(day.month())),
            static_cast<int>(static_cast<unsigned>(day.day())),
            static_cast<int>(time.hours().count()),
            static_cast<int>(time.minutes().count()),
            static_cast<int>(time.seconds().count()),
            static_cast<int>(time.subseconds().count())};
}

Date DateTime::date() const
{
    Fields f = fields();
    return {f.year, f.month, f.day};
}

DateTime DateTime::in_zone(const TimeZone& zone) const
{
    // The offset of a zone depends on the instant, for instance with daylight saving, so the
    // lookup uses UTC and not the wall clock.
    auto instant = date::sys_time<microseconds>(unix_time());
    return from_unix(unix_time(), find_zone(zone.name)->get_info(instant).offset, zone.name);
}

// The result has no zone name, since an offset alone does not tell the zone.
DateTime DateTime::at_offset(seconds utc_offset) const
{
    return from_unix(unix_time(), utc_offset);
}

// The local zone is the C library's: it knows every way in which a machine or a container is told its zone.
DateTime DateTime::in_local_zone() const
{
    // Rounded down so that an instant before 1970 falls into the right second. The fraction is not
    // lost, because at_offset() starts again from unix_time().
    std::time_t time = floor<seconds>(unix_time()).count();
    std::tm local{};
    ::localtime_r(&time, &local);
    return at_offset(seconds(local.tm_gmtoff));
}

DateTime DateTime::as_in(const TimeZone& zone) const
{
    // A time that daylight saving skips or repeats is read with the offset before the change.
    auto info = find_zone(zone.name)->get_info(date::local_time<microseconds>(wall_));
    // The second lookup in in_zone() can find another offset. Where clocks jump from 02:00 at
    // +01:00 to 03:00 at +02:00, a skipped 02:30 becomes 01:30 UTC and comes out as 03:30.
    return from_unix(wall_ - info.first.offset).in_zone(zone);
}

DateTime DateTime::as_local() const
{
    Fields f = fields();
    // The C library counts months from 0 and years from 1900. With tm_isdst at -1, mktime finds
    // out itself whether daylight saving holds.
    std::tm local{.tm_sec = f.second,
                  .tm_min = f.minute,
                  .tm_hour = f.hour,
                  .tm_mday = f.day,
                  .tm_mon = f.month - 1,
                  .tm_year = f.year - 1900,
                  .tm_isdst = -1};
    // Must run before tm_gmtoff is read, because mktime fills that in.
    std::time_t time = ::mktime(&local);
    // std::tm has no place for microseconds, so they are added back here.
    return from_unix(seconds(time) + microseconds(f.microsecond), seconds(local.tm_gmtoff));
}

// Moves the wall clock and keeps offset and zone name, even across a change to daylight saving.
// The instant still moves by exactly the span; in_zone() finds the offset that holds there.
DateTime DateTime::operator+(Duration span) const
{
    DateTime time = *this;
    time.wall_ += span;
    return time;
}

std::optional<Duration> duration_of(double seconds)
{
    // 9e12 seconds are 9e18 microseconds, just below the 64-bit limit of about 9.22e18. NaN fails
    // the comparison too and gives nothing.
    constexpr double MOST = 9e12;
    return std::abs(seconds) <= MOST ? std::optional(Duration(std::llround(seconds * 1e6))) : std::nullopt;
}

bool is_time_zone(const std::string& name)
{
    try {
        return date::locate_zone(name) != nullptr;
    } catch (const std::runtime_error&) {
        return false;
    }
}

std::string iso_text(const Date& date)
{
    return fmt::format("{:04}-{:02}-{:02}", date.year, date.month, date.day);
}

std::string iso_text(const DateTime& time)
{
    auto f = time.fields();
    std::string text = fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}", f.year, f.month, f.day, f.hour,
                                   f.minute, f.second);
    if (f.microsecond != 0)
        text += fmt::format(".{:06}", f.microsecond);
    if (time.has_offset())
        text += offset_text(*time.utc_offset(), ":");
    return text;
}

// Takes the largest unit first and passes on the rest: 93603.5 seconds are 1 day, then 2 hours, no
// minutes and 3.5 seconds, so "P1DT2H3.5S".
std::string iso_text(Duration duration)
{
    auto left = duration.count();
    std::string text = left < 0 ? "-P" : "P";
    left = std::abs(left);
    constexpr std::int64_t SECOND = 1'000'000, MINUTE = 60 * SECOND, HOUR = 60 * MINUTE, DAY = 24 * HOUR;
    if (left >= DAY)
        text += fmt::format("{}D", left / DAY);
    left %= DAY;
    // Whole days end without a T. Zero needs a unit of its own, because a bare "P" is no duration.
    if (left == 0)
        return duration.count() == 0 ? "PT0S" : text;
    text += 'T';
    if (left >= HOUR)
        text += fmt::format("{}H", left / HOUR);
    if (left % HOUR >= MINUTE)
        text += fmt::format("{}M", left % HOUR / MINUTE);
    left %= MINUTE;
    if (left % SECOND != 0) {
        // The cut drops trailing zeros, "3.500000" to "3.5". It cannot reach the point, since the
        // fraction is not zero here.
        std::string seconds = fmt::format("{}.{:06}", left / SECOND, left % SECOND);
        text += seconds.substr(0, seconds.find_last_not_of('0') + 1) + "S";
    } else if (left != 0) {
        text += fmt::format("{}S", left / SECOND);
    }
    return text;
}

Date parse_date(std::string_view text)
{
    Scanner scan(text);
    auto date = scan_date(scan);
    if (!date || !scan.done())
        throw ValueError("'" + std::string(text) + "' is not a date of the form 2026-12-31.");
    return *date;
}

DateTime parse_date_time(std::string_view text)
{
    // Always throws; the return type only lets "return refuse()" stand where a DateTime is due.
    auto refuse = [&]() -> DateTime {
        throw ValueError("'" + std::string(text) + "' is not a time of the form 2026-12-31T11:50:00+01:00.");
    };
    Scanner scan(text);
    auto date = scan_date(scan);
    if (!date)
        return refuse();
    DateTime::Fields fields{date->year, date->month, date->day};
    // A date alone is midnight without an offset.
    if (scan.done())
        return DateTime(fields);
    if (!scan.take('T') && !scan.take('t') && !scan.take(' '))
        return refuse();
    // Only the form is checked here. An hour of 25 gets through and is refused by the constructor
    // of DateTime.
    auto hour = scan.digits(2);
    if (!hour || !scan.take(':'))
        return refuse();
    auto minute = scan.digits(2);
    if (!minute)
        return refuse();
    fields.hour = *hour;
    fields.minute = *minute;
    if (scan.take(':')) {
        auto second = scan.digits(2);
        if (!second)
            return refuse();
        fields.second = *second;
        if (scan.take('.') || scan.take(',')) {
            auto fraction = scan.fraction();
            if (!fraction)
                return refuse();
            fields.microsecond = *fraction;
        }
    }
    if (scan.done())
        return DateTime(fields);
    auto offset = scan_offset(scan);
    if (!offset || !scan.done())
        return refuse();
    return DateTime(fields, offset);
}

Duration parse_duration(std::string_view text)
{
    auto refuse = [&]() -> Duration {
        throw ValueError("'" + std::string(text) + "' is not a duration of the form P1DT2H3.5S.");
    };
    std::string_view left = text;
    bool negative = left.starts_with('-');
    if (negative || left.starts_with('+'))
        left.remove_prefix(1);
    // The shortest duration has three characters, such as P1D.
    if (!left.starts_with('P') || left.size() < 3)
        return refuse();
    left.remove_prefix(1);
    bool in_time = false;
    double total = 0;
    while (!left.empty()) {
        // Behind the T the units change their meaning. A second T is not skipped and fails below
        // as a number.
        if (left.front() == 'T' && !in_time) {
            in_time = true;
            left.remove_prefix(1);
            continue;
        }
        double number = 0;
        // The fixed format keeps an E from being read as an exponent.
        auto [end, error] =
            std::from_chars(left.data(), left.data() + left.size(), number, std::chars_format::fixed);
        // Text must remain behind the number, or left.front() below would read from an empty view.
        // The negated comparison refuses NaN as well as negative numbers.
        if (error != std::errc() || end == left.data() + left.size() || !(number >= 0))
            return refuse();
        left.remove_prefix(static_cast<std::size_t>(end - left.data()));
        char unit = left.front();
        left.remove_prefix(1);
        // M counts only behind the T, as minutes. Months and years have no fixed length, so they
        // end up at 0 and are refused.
        double seconds = !in_time && unit == 'W'   ? 604800
                         : !in_time && unit == 'D' ? 86400
                         : in_time && unit == 'H'  ? 3600
                         : in_time && unit == 'M'  ? 60
                         : in_time && unit == 'S'  ? 1
                                                   : 0;
        if (seconds == 0)
            return refuse();
        // Parts add up in whatever order they come: P1DT2H3.5S gives 86400 + 7200 + 3.5 = 93603.5.
        total += number * seconds;
    }
    auto duration = duration_of(negative ? -total : total);
    return duration ? *duration : refuse();
}

std::string format_time(const DateTime& time, std::string_view pattern)
{
    auto f = time.fields();
    std::string text;
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        // A percent sign at the very end has no directive and is copied.
        if (pattern[i] != '%' || i + 1 == pattern.size()) {
            text += pattern[i];
            continue;
        }
        switch (char directive = pattern[++i]) {
        case 'Y':
            text += fmt::format("{:04}", f.year);
            break;
        case 'y':
            text += fmt::format("{:02}", f.year % 100);
            break;
        case 'm':
            text += fmt::format("{:02}", f.month);
            break;
        case 'd':
            text += fmt::format("{:02}", f.day);
            break;
        case 'H':
            text += fmt::format("{:02}", f.hour);
            break;
        case 'M':
            text += fmt::format("{:02}", f.minute);
            break;
        case 'S':
            text += fmt::format("{:02}", f.second);
            break;
        case 'f':
            text += fmt::format("{:06}", f.microsecond);
            break;
        case 'z':
            text += time.has_offset() ? offset_text(*time.utc_offset(), "") : "";
            break;
        case '%':
            text += '%';
            break;
        // An unknown directive stays in the text together with its percent sign.
        default:
            text += '%';
            text += directive;
        }
    }
    return text;
}

DateTime parse_time(std::string_view text, std::string_view pattern)
{
    Scanner scan(text);
    // Fields that the pattern does not name keep their defaults, so "%H:%M" gives a time on
    // 1970-01-01.
    DateTime::Fields fields;
    std::optional<seconds> offset;
    auto read = [&](char directive) {
        // Writes the field even when no digits are found. That does no harm: short_number() then
        // overwrites it, or the whole parse throws.
        auto number = [&](int& field, std::size_t digits, int shift = 0) {
            auto found = scan.digits(digits);
            field = found.value_or(0) + shift;
            return found.has_value();
        };
        // People also write 9:05 and 1-5-2026.
        auto short_number = [&](int& field) { return number(field, 2) || number(field, 1); };
        switch (directive) {
        case 'Y':
            return number(fields.year, 4);
        case 'y':
            return number(fields.year, 2, 2000);
        // Two digits mean 2000 to 2099: 26 becomes 2026.
        case 'm':
            return short_number(fields.month);
        case 'd':
            return short_number(fields.day);
        case 'H':
            return short_number(fields.hour);
        case 'M':
            return short_number(fields.minute);
        case 'S':
            return short_number(fields.second);
        case 'f':
            // A fraction is never negative, so -1 can stand for a missing one.
            return (fields.microsecond = scan.fraction().value_or(-1)) >= 0;
        case 'z':
            return (offset = scan_offset(scan)).has_value();
        // "%%" arrives here as well and takes one percent sign from the text.
        default:
            return scan.take(directive);
        }
    };
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        bool is_directive = pattern[i] == '%' && i + 1 < pattern.size();
        if (is_directive ? !read(pattern[++i]) : !scan.take(pattern[i]))
            throw ValueError(fmt::format("'{}' is not a time of the form {}.", text, pattern));
    }
    if (!scan.done())
        throw ValueError(fmt::format("'{}' is longer than a time of the form {}.", text, pattern));
    // The constructor checks the ranges, so February 30 matches "%d.%m.%Y" and is refused only
    // here.
    return DateTime(fields, offset);
}

}
