#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace tarvik {

// How logs, messages and the text forms of objects write values: 'text', True, None, 12.0, 1e+16.
std::string printed(std::string_view text);
std::string printed(std::span<const std::uint8_t> bytes); // b'\x00PNG'
std::string printed(double number);
std::string printed(bool flag);
std::string printed(std::int64_t number);
inline std::string printed(int number)
{
    return std::to_string(number);
}
inline std::string printed(const char* text)
{
    return printed(std::string_view(text));
}
inline std::string printed(const std::string& text)
{
    return printed(std::string_view(text));
}

// "None" for what is not there.
template <class T>
std::string printed(const std::optional<T>& value)
{
    if (!value)
        return "None";
    if constexpr (requires { value->text_form(); })
        return value->text_form();
    else
        return printed(*value);
}

}
