#pragma once

#include <algorithm>
#include <optional>

namespace tarvik {

// What the pictures of a target tell of an input. All times by monotonic_time().
struct VisibleEffect
{
    double begun = 0, sent = 0; // the input, which may take its time
    double last_picture = 0;
    std::optional<double> last_change;
    bool was_restless = false;         // something moved before the input already, and may do so for ever
    std::optional<double> wanted_rest; // seconds without a change that a script asks for
    double time_to_appear = 0; // seconds that the first change may take, such as that of a new program

    double still_for() const { return last_picture - std::max(last_change.value_or(sent), sent); }
    // Whether the screen has changed and rested since, or there was time enough for it to change.
    bool is_settled(double rest, double time_to_react) const
    {
        return still_for() >=
               (last_change ? wanted_rest.value_or(rest) : std::max(time_to_react, time_to_appear));
    }
};

}
