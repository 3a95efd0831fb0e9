#pragma once

#include "tarvik/record/value.h"

#include <string>
#include <string_view>

namespace tarvik {

struct JsonStyle
{
    int indent = -1;      // blanks per level; -1 = all on one line
    bool compact = false; // "," and ":" instead of ", " and ": "
    bool ascii = false;   // \u escapes for everything else
    bool sort_keys = false;
};

// Throws ValueError with the line and column of the mistake, and with the subject, which names the source.
Value parse_json(std::string_view text, std::string_view subject = {});

// Dates, decimals, durations and zones become texts, bytes Base64; secrets become the serialiser's
// placeholder.
std::string to_json(const Value& value, const JsonStyle& style = {});

}
