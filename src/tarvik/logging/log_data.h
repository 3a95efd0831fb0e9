#pragma once

#include "tarvik/record/value.h"

#include <concepts>
#include <ranges>
#include <string>

namespace tarvik {

// Every element of a list or mapping on a line of its own, two blanks further in for each level.
std::string printed_in_lines(const Value& value, std::size_t column = 0);

template <class T>
std::string printed_in_lines(const T& object, std::size_t column = 0)
{
    if constexpr (requires { object.text_form(); }) {
        return object.text_form();
    } else if constexpr (std::convertible_to<T, std::string>) {
        return printed(std::string(object));
    } else if constexpr (std::ranges::range<T>) {
        std::string text;
        for (const auto& element : object) {
            text += text.empty() ? "[ " : ",\n" + std::string(column + 2, ' ');
            text += printed_in_lines(element, column + 2);
        }
        return text.empty() ? "[]" : text + "]";
    } else {
        return printed(object);
    }
}

// Data to print below a log message: a Value, anything with a text form or a `printed` one, or ranges of
// these. Refers to the object and prints it only when the message is really logged, so it is an argument,
// never a member.
class LogData
{
public:
    LogData() = default;
    template <class T>
    requires(!std::same_as<T, LogData>) LogData(const T& object)
        : object_(&object), empty_(is_empty<T>), text_(text_of<T>)
    {
    }

    bool empty() const { return !object_ || empty_(object_); }
    std::string text() const { return text_(object_); }

private:
    template <class T>
    static bool is_empty(const void* object)
    {
        const T& data = *static_cast<const T*>(object);
        if constexpr (std::same_as<T, Value>)
            return !data.truth();
        else if constexpr (requires {
                               {
                                   data.empty()
                                   } -> std::convertible_to<bool>;
                           })
            return data.empty();
        else if constexpr (std::constructible_from<bool, const T&>)
            return !static_cast<bool>(data);
        else
            return false;
    }

    template <class T>
    static std::string text_of(const void* object)
    {
        return printed_in_lines(*static_cast<const T*>(object));
    }

    const void* object_ = nullptr;
    bool (*empty_)(const void*) = nullptr;
    std::string (*text_)(const void*) = nullptr;
};

}
