#pragma once

#include "tarvik/base/errors.h"

#include <cstddef>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace tarvik {

// The pattern is wrong, or costs more tries on a text than anybody would wait for.
TARVIK_ERROR(RegexError, public virtual ValueError);

class RegexMatch;

// A compiled pattern in Python's notation, with the Unicode meaning of \w, \d and \s. Beyond it, a
// look-behind may have any length, and a condition may be a look-around. Copies share the compiled
// pattern, and any number of threads may search with it.
class Regex
{
public:
    struct Span // bytes of the text, from `start` up to `end`
    {
        std::size_t start = 0, end = 0;
        std::size_t size() const { return end - start; }
        bool operator==(const Span&) const = default;
    };

    explicit Regex(std::string_view pattern); // throws RegexError

    const std::string& pattern() const;
    std::optional<Span> find(std::string_view text, std::size_t from = 0) const; // the first match only
    std::optional<RegexMatch> search(std::string text, std::size_t from = 0) const;

private:
    friend class RegexMatch;
    struct Compiled;
    std::shared_ptr<const Compiled> compiled_;
};

// Where a pattern was found, with the text it was searched in.
class RegexMatch
{
public:
    const std::string& text() const { return text_; }
    const std::string& pattern() const { return regex_.pattern(); }

    // Group 0 is the whole match. Nothing for a group that took no part; IndexError for one that is not
    // there.
    std::size_t group_count() const { return spans_.size() - 1; }
    std::optional<Regex::Span> span(std::size_t group = 0) const;
    std::optional<std::string_view> group(std::size_t group = 0) const;
    std::optional<std::string_view> group(std::string_view name) const;
    const std::vector<std::pair<std::string, std::size_t>>& group_names() const; // with their numbers

private:
    friend class Regex;
    RegexMatch(Regex regex, std::string text, std::vector<std::optional<Regex::Span>> spans)
        : regex_(std::move(regex)), text_(std::move(text)), spans_(std::move(spans))
    {
    }

    Regex regex_;
    std::string text_;
    std::vector<std::optional<Regex::Span>> spans_;
};

}
