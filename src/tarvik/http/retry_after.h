#pragma once

#include "tarvik/http/http_client.h"

#include <optional>

namespace tarvik {

constexpr double MAX_RETRY_AFTER = 3600; // seconds; a robot sleeps for no year because a server says so

// The seconds that a busy server asks to wait, told as a number or as a date, up to that limit. Nothing where
// it asks for none or cannot be understood.
std::optional<double> retry_after(const HttpResponse& response);

}
