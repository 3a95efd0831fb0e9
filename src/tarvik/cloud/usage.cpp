/*
 * Describes the user profile and the metrics of a run to the record library, and tells whether the
 * metrics hold anything. While a MetricsRequest is read, its run time is brought to one text form
 * of days and seconds, and is_empty relies on that form when it compares the text with the zero
 * time.
 */
#include "tarvik/cloud/usage.h"

#include "tarvik/base/text.h"

#include <fmt/format.h>

namespace tarvik::cloud {

namespace {

constexpr const char* NO_TIME = "0d_0s";

bool is_run_time(const std::string& text) // "1d_90s"
{
    auto is_number = [](std::string_view digits) {
        return !digits.empty() && digits.find_first_not_of("0123456789") == digits.npos;
    };
    auto parts = split(text, "d_");
    // The test for the final "s" comes before the substr, so size() - 1 cannot wrap around on an
    // empty part.
    return parts.size() == 2 && parts[1].ends_with('s') && is_number(parts[0]) &&
           is_number(std::string_view(parts[1]).substr(0, parts[1].size() - 1));
}

void take_run_time(Value& input, Problems&)
{
    // A duration of 86490 seconds is floored to 1 day, which leaves 90 seconds: "1d_90s".
    // Fractions of a second are dropped. Text in the right form stays as it is, and other input
    // becomes the zero time without a problem being reported.
    if (auto* duration = input.get_if<Duration>()) {
        auto days = std::chrono::floor<std::chrono::days>(*duration);
        auto seconds = std::chrono::floor<std::chrono::seconds>(*duration - days);
        input = fmt::format("{}d_{}s", days.count(), seconds.count());
    } else if (!input.is_text() || !is_run_time(input.as_text())) {
        input = NO_TIME;
    }
}

}

// clang-format off
const RecordType& UserProfile::record_type()
{
    static const RecordType type = RecordBuilder<UserProfile>("UserProfile")
        .fields(TARVIK_MEMBERS(UserProfile, username, email)).required()
        .fields(TARVIK_MEMBERS(UserProfile, role, scopes, connection_limit));
    return type;
}

const RecordType& MetricsRequest::record_type()
{
    static const RecordType type = RecordBuilder<MetricsRequest>("MetricsRequest")
        .fields(TARVIK_MEMBERS(MetricsRequest, cache_save, cache_miss, cache_found, api_ocr_calls,
                               api_ouir_calls, email_extracted, email_sent, pdf_digital, pdf_ocr))
        .field("run_time", &MetricsRequest::run_time).convert(take_run_time)
        .field("notifications", &MetricsRequest::notifications);
    return type;
}
// clang-format on

bool MetricsRequest::is_empty() const
{
    // Notifications are not counted: a run that has only those is empty. So is one with a zero run
    // time, whatever its counters say.
    auto counted = cache_save + cache_miss + cache_found + api_ocr_calls + api_ouir_calls + email_extracted +
                   email_sent + pdf_digital + pdf_ocr;
    return counted == 0 || run_time == NO_TIME;
}

}
