#include "tarvik/text/regex_separators.h"

#include <vector>

namespace tarvik {

namespace {

constexpr std::string_view LEFT = R"((?:(?= [^\w\s]| _) |(?! [^\w\s]| _)))";
constexpr std::string_view RIGHT = R"((?:(?<=[^\w\s]|_) |(?<![^\w\s]|_)))";

// Inside a look-behind the engine knows no look-ahead: either a sign with its blanks, or the bare character.
std::string inside_look_behind(std::string_view atom)
{
    return " ?" + std::string(atom) + R"((?<=[^\w\s]|_) |)" + std::string(atom);
}

// How long the escape, the class or the character is that the text starts with.
std::size_t item_length(std::string_view text)
{
    if (text[0] == '\\')
        return std::min<std::size_t>(2, text.size());
    if (text[0] != '[')
        return 1;
    std::size_t at = text.starts_with("[^") ? 2 : 1;
    do { // a bracket that closes the class at once is one of its characters
        at += at < text.size() && text[at] == '\\' ? 2 : 1;
    } while (at < text.size() && text[at] != ']');
    return std::min(at + 1, text.size());
}

}

std::string with_portable_separators(std::string_view pattern)
{
    std::string portable;
    std::vector<bool> look_behind{false}; // for each open group, whether it stands in a look-behind
    while (!pattern.empty()) {
        std::size_t length = item_length(pattern);
        if (pattern.starts_with(LEFT_SEPARATOR)) {
            length = LEFT_SEPARATOR.size();
            std::size_t right = pattern.find(RIGHT_SEPARATOR);
            if (look_behind.back() && right != pattern.npos) {
                portable += inside_look_behind(pattern.substr(length, right - length));
                length = right + RIGHT_SEPARATOR.size();
            } else {
                portable += LEFT;
            }
        } else if (pattern.starts_with(RIGHT_SEPARATOR)) {
            length = RIGHT_SEPARATOR.size();
            portable += RIGHT;
        } else {
            if (pattern[0] == '(')
                look_behind.push_back(look_behind.back() || pattern.starts_with("(?<=") ||
                                      pattern.starts_with("(?<!"));
            else if (pattern[0] == ')' && look_behind.size() > 1)
                look_behind.pop_back();
            portable += pattern.substr(0, length);
        }
        pattern.remove_prefix(length);
    }
    return portable;
}

}
