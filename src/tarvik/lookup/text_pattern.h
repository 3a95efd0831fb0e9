#pragma once

#include "tarvik/text/regex.h"

#include <optional>
#include <string>

namespace tarvik {

// A regular expression as a script writes it, for texts as recognition gives them: the blanks and accents in
// which the two may differ do not count.
class TextPattern
{
public:
    explicit TextPattern(const std::string& pattern); // throws RegexError and ValueError, see normalize_regex

    const Regex& regex() const { return regex_; }
    bool keeps_accents() const { return keeps_accents_; } // asked for with REGEX_FORCE_UNICODE_FLAG

    std::optional<RegexMatch> search(const std::string& text) const; // the first match

private:
    bool keeps_accents_ = false;
    Regex regex_;
};

}
