#pragma once

// The kinds of ASCII signs, whatever the locale; no other bytes belong to them.
namespace tarvik::ascii {

constexpr bool is_digit(char c)
{
    return c >= '0' && c <= '9';
}
constexpr bool is_capital(char c)
{
    return c >= 'A' && c <= 'Z';
}
constexpr bool is_letter(char c)
{
    return (c >= 'a' && c <= 'z') || is_capital(c);
}
constexpr bool is_letter_or_digit(char c)
{
    return is_letter(c) || is_digit(c);
}

}
