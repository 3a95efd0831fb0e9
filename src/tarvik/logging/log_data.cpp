#include "tarvik/logging/log_data.h"

namespace tarvik {

std::string printed_in_lines(const Value& value, std::size_t column)
{
    if (value.is_list())
        return printed_in_lines(value.as_list(), column);
    if (!value.is_map() || value.as_map().empty())
        return printed(value);
    std::string text;
    for (const auto& [key, content] : value.as_map()) {
        std::string start = printed(key) + ": ";
        text += (text.empty() ? "{ " : ",\n" + std::string(column + 2, ' ')) + start +
                printed_in_lines(content, column + 2 + start.size());
    }
    return text + "}";
}

}
