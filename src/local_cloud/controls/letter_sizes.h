#pragma once

#include <string>

namespace tarvik::local_cloud {

// How high the capitals of a font are in which a text has this height.
inline int capital_height(const std::string& text, int height)
{
    bool is_low = text.find_first_not_of("acegmnopqrsuvwxyz") == std::string::npos,
         has_tail = text.find_first_of("gjpqy@") != std::string::npos;
    return 9 * height / ((is_low ? 7 : 9) + (has_tail ? 2 : 0));
}

}
