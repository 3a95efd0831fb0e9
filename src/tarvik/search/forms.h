#pragma once

#include <optional>
#include <string>

namespace tarvik {

// " [2]" behind the text form of an object that wants one certain result.
inline std::string index_form(std::optional<int> element_index)
{
    return element_index ? " [" + std::to_string(*element_index) + "]" : "";
}

}
