/*
 * Turns a server's Retry-After header into seconds to wait, trying the text as a plain number
 * first and as a date second.
 */
#include "tarvik/http/retry_after.h"

#include "tarvik/base/number_text.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <curl/curl.h>

namespace tarvik {

std::optional<double> retry_after(const HttpResponse& response)
{
    auto limited = [](double seconds) { return std::clamp(seconds, 0.0, MAX_RETRY_AFTER); };
    std::string text = response.header("Retry-After");
    if (auto seconds = number_from<double>(text))
        return std::isnan(*seconds) ? std::nullopt : std::optional(limited(*seconds));
    // curl_getdate gives -1 for text that is no date.
    std::time_t date = curl_getdate(text.c_str(), nullptr);
    if (date < 0)
        return {};
    std::chrono::duration<double> now = std::chrono::system_clock::now().time_since_epoch();
    // A date already past gives a negative difference, which becomes 0.
    return limited(static_cast<double>(date) - now.count());
}

}
