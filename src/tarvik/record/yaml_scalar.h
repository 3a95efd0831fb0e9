#pragma once

#include "tarvik/record/value.h"

#include <string>
#include <string_view>

namespace tarvik::yaml {

// What a scalar without quotes means.
Value plain_scalar(std::string_view text);

// The text plain where it stays a text for every reader, else in quotes.
std::string written_text(std::string_view text);

}
