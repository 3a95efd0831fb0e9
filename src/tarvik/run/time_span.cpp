/*
 * Splits a duration into units and joins those above zero with their translated words.
 */
#include "tarvik/run/time_span.h"

#include "tarvik/base/text.h"
#include "tarvik/run/localization.h"

#include <vector>

namespace tarvik {

std::string format_timedelta(Duration span, bool verbose)
{
    std::vector<std::string> parts;
    auto add = [&](auto count, const char* word) {
        if (count > 0)
            parts.push_back(std::to_string(count) + " " + gettext(word));
    };
    auto seconds = std::chrono::floor<std::chrono::seconds>(span).count();
    if (verbose) {
        add(seconds / 86400, "word_days");
        seconds %= 86400;
    }
    // Without verbose, days stay in the hours: 93784 seconds give 26 hours and 3 minutes, and less
    // than a minute gives an empty text.
    add(seconds / 3600, "word_hours");
    add(seconds % 3600 / 60, "word_minutes");
    if (verbose)
        add(seconds % 60, "word_seconds");
    return join(parts, ", ");
}

}
