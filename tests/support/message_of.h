#pragma once

#include <exception>
#include <string>

namespace tarvik {

// Of the error of the given kind that an action throws. Another one fails the test.
template <class E = std::exception>
std::string message_of(const auto& action)
{
    try {
        action();
    } catch (const E& error) {
        return error.what();
    }
    return "nothing was thrown";
}

}
