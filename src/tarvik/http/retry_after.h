#pragma once

#include "tarvik/http/http_client.h"

#include <optional>

namespace tarvik {

// The seconds that a busy server asks to wait, told as a number or as a date. Nothing where it asks for none
// or cannot be understood.
std::optional<double> retry_after(const HttpResponse& response);

}
