#include "editor/core/texts/dates.h"

#include "tarvik/base/exceptions.h"

#include <QLocale>

#include <array>
#include <map>
#include <memory>
#include <set>
#include <unicode/listformatter.h>
#include <unicode/measfmt.h>
#include <unicode/measunit.h>
#include <unicode/simpletz.h>
#include <unicode/smpdtfmt.h>
#include <unicode/uloc.h>

namespace tarvik::editor {

namespace {

void check(UErrorCode status)
{
    if (U_FAILURE(status))
        throw RuntimeError(std::string("The date cannot be written: ") + u_errorName(status));
}

const std::set<std::string, std::less<>>& known_locales()
{
    static const std::set<std::string, std::less<>> names = [] {
        std::set<std::string, std::less<>> names;
        UErrorCode status = U_ZERO_ERROR;
        std::unique_ptr<UEnumeration, decltype(&uenum_close)> all(
            uloc_openAvailableByType(ULOC_AVAILABLE_WITH_LEGACY_ALIASES, &status), uenum_close);
        while (const char* name = uenum_next(all.get(), nullptr, &status))
            names.insert(name);
        return names;
    }();
    return names;
}

icu::Locale locale_named(const std::string& name)
{
    return icu::Locale(normalize_locale(name.empty() ? QLocale().name().toStdString() : name).c_str());
}

std::unique_ptr<icu::DateFormat> formatter(const std::string& format, const icu::Locale& locale)
{
    static const std::map<std::string, icu::DateFormat::EStyle> STYLES{{"short", icu::DateFormat::kShort},
                                                                       {"medium", icu::DateFormat::kMedium},
                                                                       {"long", icu::DateFormat::kLong},
                                                                       {"full", icu::DateFormat::kFull}};
    if (auto style = STYLES.find(format); style != STYLES.end())
        return std::unique_ptr<icu::DateFormat>(
            icu::DateFormat::createDateTimeInstance(style->second, style->second, locale));
    UErrorCode status = U_ZERO_ERROR;
    auto with_pattern =
        std::make_unique<icu::SimpleDateFormat>(icu::UnicodeString::fromUTF8(format), locale, status);
    check(status);
    return with_pattern;
}

std::unique_ptr<icu::TimeZone> zone_of(const DateTime& time)
{
    if (!time.zone().empty())
        return std::unique_ptr<icu::TimeZone>(
            icu::TimeZone::createTimeZone(icu::UnicodeString::fromUTF8(time.zone())));
    const std::chrono::milliseconds offset = time.utc_offset().value_or(std::chrono::seconds(0));
    return std::make_unique<icu::SimpleTimeZone>(static_cast<int>(offset.count()), "");
}

QString text(const icu::UnicodeString& unicode)
{
    return QString(reinterpret_cast<const QChar*>(unicode.getBuffer()), unicode.length());
}

struct Unit
{
    std::int64_t seconds;
    icu::MeasureUnit* (*create)(UErrorCode&);
};

const std::array UNITS{
    Unit{31'536'000, icu::MeasureUnit::createYear}, Unit{2'592'000, icu::MeasureUnit::createMonth},
    Unit{86'400, icu::MeasureUnit::createDay},      Unit{3'600, icu::MeasureUnit::createHour},
    Unit{60, icu::MeasureUnit::createMinute},       Unit{1, icu::MeasureUnit::createSecond}};

}

std::string normalize_locale(const std::string& name)
{
    const auto& known = known_locales();
    if (known.contains(name))
        return name;
    const std::string language = name.substr(0, name.find('_'));
    return known.contains(language) ? language : "en";
}

QString format_datetime(const std::optional<DateTime>& time, const DateTimeStyle& style)
{
    if (!time)
        return {};
    const DateTime shown = style.zone ? time->in_zone(*style.zone) : *time;
    auto format = formatter(style.format, locale_named(style.locale));
    format->adoptTimeZone(zone_of(shown).release());
    icu::UnicodeString written;
    using std::chrono::floor, std::chrono::milliseconds;
    return text(format->format(static_cast<UDate>(floor<milliseconds>(shown.unix_time()).count()), written));
}

QString format_timedelta_enhanced(Duration span, DateUnit max_unit, std::size_t max_parts,
                                  const std::string& locale_name)
{
    const icu::Locale locale = locale_named(locale_name);
    UErrorCode status = U_ZERO_ERROR;
    const icu::MeasureFormat format(locale, UMEASFMT_WIDTH_WIDE, status);
    std::vector<icu::UnicodeString> parts;
    auto add = [&](std::int64_t amount, const Unit& unit) {
        icu::UnicodeString written;
        icu::FieldPosition ignored;
        const icu::Measure measure(amount, unit.create(status), status);
        format.formatMeasures(&measure, 1, written, ignored, status);
        parts.push_back(std::move(written));
    };
    std::int64_t rest = std::chrono::floor<std::chrono::seconds>(std::chrono::abs(span)).count();
    for (auto unit = UNITS.begin() + static_cast<int>(max_unit); unit != UNITS.end(); ++unit) {
        if (rest >= unit->seconds && parts.size() < max_parts)
            add(rest / unit->seconds, *unit);
        rest %= unit->seconds;
    }
    if (parts.empty())
        add(0, UNITS.back());
    std::unique_ptr<icu::ListFormatter> list(icu::ListFormatter::createInstance(locale, status));
    check(status);
    icu::UnicodeString joined;
    list->format(parts.data(), static_cast<int>(parts.size()), joined, status);
    check(status);
    return text(joined);
}

}
