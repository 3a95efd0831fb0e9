#include "tarvik/text/regex_dialect.h"

#include <algorithm>
#include <vector>

namespace tarvik {

namespace {

constexpr std::string_view LEFT = R"((?:(?= [^\w\s]| _) |(?! [^\w\s]| _)))";
constexpr std::string_view RIGHT = R"((?:(?<=[^\w\s]|_) |(?<![^\w\s]|_)))";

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

bool is_anchor(std::string_view item)
{
    return item == "^" || item == "$" ||
           (item.size() == 2 && item[0] == '\\' && item.find_first_of("bBAZ", 1) == 1);
}

class Translator
{
public:
    explicit Translator(std::string_view pattern) : rest_(pattern) {}

    std::string translated()
    {
        while (!rest_.empty())
            if (!take_separator() && !take_flags())
                take_item();
        return std::move(result_);
    }

private:
    bool take_separator()
    {
        if (rest_.starts_with(RIGHT_SEPARATOR)) {
            replace(RIGHT_SEPARATOR.size(), RIGHT);
            return true;
        }
        if (!rest_.starts_with(LEFT_SEPARATOR))
            return false;
        std::size_t right = rest_.find(RIGHT_SEPARATOR);
        if (!in_look_behind_.back() || right == rest_.npos) {
            replace(LEFT_SEPARATOR.size(), LEFT);
            return true;
        }
        // A look-behind cannot look ahead: either a sign with its blanks, or the bare character.
        std::string atom(rest_.substr(LEFT_SEPARATOR.size(), right - LEFT_SEPARATOR.size()));
        replace(right + RIGHT_SEPARATOR.size(), " ?" + atom + R"((?<=[^\w\s]|_) |)" + atom);
        return true;
    }

    bool take_flags()
    {
        std::size_t end = rest_.starts_with("(?") ? rest_.find_first_not_of("aimsux", 2) : rest_.npos;
        if (end == rest_.npos || end == 2 || rest_[end] != ')')
            return false;
        std::string flags(rest_.substr(2, end - 2));
        std::erase(flags, 'u'); // patterns are Unicode patterns anyway
        replace(end + 1, flags.empty() ? "" : "(?" + flags + ")");
        return true;
    }

    void take_item()
    {
        std::string_view item = rest_.substr(0, item_length(rest_));
        if (item == "(")
            in_look_behind_.push_back(in_look_behind_.back() || rest_.starts_with("(?<=") ||
                                      rest_.starts_with("(?<!"));
        else if (item == ")" && in_look_behind_.size() > 1)
            in_look_behind_.pop_back();
        // The engine goes straight to a plain anchor of the end, where its look-behinds see nothing.
        bool is_end = (item == "$" || item == "\\Z") && !in_look_behind_.back();
        replace(item.size(), is_end ? "(?=" + std::string(item) + ")" : item);
        if (is_anchor(item) && !in_look_behind_.back() && (rest_.starts_with('|') || rest_.starts_with(')')))
            result_ += "(?:)";
    }

    void replace(std::size_t length, std::string_view text)
    {
        result_ += text;
        rest_.remove_prefix(length);
    }

    std::string_view rest_;
    std::string result_;
    std::vector<bool> in_look_behind_{false}; // one entry for each open group
};

}

std::string in_engine_dialect(std::string_view pattern)
{
    return Translator(pattern).translated();
}

}
