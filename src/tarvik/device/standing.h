#pragma once

#include "tarvik/record/record.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace tarvik {

struct Area;

// How a place stands on its screen, as the target tells it: no picture shows it.
struct Standing
{
    static constexpr int REST = 1000; // the depth of what lies in no menu, list or dialog

    int depth = REST;                // 0 = in the one in front of all others
    int title_depth = REST;          // that of the window in whose title it lies
    std::optional<bool> takes_click; // not a title, for instance; nothing = who knows
    bool is_in_corner = false;       // of a window that draws its title itself, where that has its cross
    bool is_switch = false;          // a click there changes a check box or the like, whatever it looks like
    bool is_switch_label = false;    // of a check box or radio button: no button
    bool is_value = false;           // an entry of a list, or what a field holds: no button either
    bool is_in_menu = false;         // or in a list, which a click on one of its entries closes
    bool is_typed = false;           // text that the robot itself has typed into a field
    std::string typed_text = {};     // which it was, where that is known; the field may show it otherwise

    bool operator==(const Standing&) const = default;
    static const RecordType& record_type();
};

// Of each place its own.
using StandingOf = std::function<std::vector<Standing>(const std::vector<Area>& places)>;

}
