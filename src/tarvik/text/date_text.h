#pragma once

#include "tarvik/base/date_time.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace tarvik {

// The time that a text such as "12. března 2024", "March 12, 2024 2:30 pm", "12/3/24", "yesterday" or an ISO
// date names, read as one of the languages would; the first that can read it decides. Without an offset
// unless the text has one. Nothing for a text that is no date.
std::optional<DateTime> convert_to_datetime(std::string_view text,
                                            const std::vector<std::string>& language_hint = {"cs"});

}
