#pragma once

#include "cli/kit/arguments.h"
#include "tarvik/base/date_time.h"

namespace tarvik::cli {

// A day as the commands for statistics take it, 31-12-2026: its midnight, without a zone.
inline DateTime day_from(const std::string& names, const std::string& text)
{
    try {
        return parse_time(text, "%d-%m-%Y");
    } catch (const std::exception&) {
        throw bad_value(names, "'" + text + "' is no day such as 31-12-2026.");
    }
}

}
