#include "tarvik/http/retry_after.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cmath>
#include <curl/curl.h>

namespace tarvik {

std::optional<double> retry_after(const HttpResponse& response)
{
    std::string text = response.header("Retry-After");
    double seconds = 0;
    auto [stop, error] = std::from_chars(text.data(), text.data() + text.size(), seconds);
    if (text.empty())
        return {};
    if (error == std::errc() && stop == text.data() + text.size())
        return std::isfinite(seconds) ? std::optional(std::max(seconds, 0.0)) : std::nullopt;
    std::time_t date = curl_getdate(text.c_str(), nullptr);
    if (date < 0)
        return {};
    std::chrono::duration<double> now = std::chrono::system_clock::now().time_since_epoch();
    return std::max(static_cast<double>(date) - now.count(), 0.0);
}

}
