#pragma once

#include <exception>
#include <functional>
#include <vector>

namespace tarvik {

// Closes each, also after one that failed. Throws the first failure at the end.
inline void close_all(const std::vector<std::function<void()>>& closings)
{
    std::exception_ptr first;
    for (const auto& close : closings) {
        try {
            close();
        } catch (...) {
            if (!first)
                first = std::current_exception();
        }
    }
    if (first)
        std::rethrow_exception(first);
}

}
