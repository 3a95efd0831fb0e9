#pragma once

#include "tarvik/record/value.h"

#include <string>
#include <string_view>

namespace tarvik {

// The text below a key of what somebody else has sent; empty where it is missing or no text.
inline std::string text_in(const Value& data, std::string_view key)
{
    const Value& entry = data[key];
    return entry.is_text() ? entry.as_text() : std::string();
}

}
