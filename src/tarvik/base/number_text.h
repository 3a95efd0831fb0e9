#pragma once

#include <charconv>
#include <optional>
#include <string_view>

namespace tarvik {

// The whole text as a number, with or without a sign; nothing for anything else.
template <class Number>
std::optional<Number> number_from(std::string_view text)
{
    if (text.starts_with('+') && !text.starts_with("+-"))
        text.remove_prefix(1);
    Number number{};
    const char* end = text.data() + text.size();
    auto [stop, error] = std::from_chars(text.data(), end, number);
    return error == std::errc() && stop == end ? std::optional(number) : std::nullopt;
}

}
