/*
 * Searches a text with a pattern after both are normalized, leaving the accents in the text when
 * the pattern needs them.
 */
#include "tarvik/lookup/text_pattern.h"

#include "tarvik/text/normalize.h"
#include "tarvik/text/normalize_regex.h"

namespace tarvik {

namespace {

std::string rewritten(const std::string& pattern, bool& keeps_accents)
{
    try {
        return normalize_regex(pattern);
    } catch (const UnicodeError&) {
        keeps_accents = true;
        return normalize_regex(pattern, false);
    }
}

}

// keeps_accents_ must stay declared before regex_: its initial false is then set before
// rewritten() may turn it to true.
TextPattern::TextPattern(const std::string& pattern) : regex_(rewritten(pattern, keeps_accents_)) {}

std::optional<RegexMatch> TextPattern::search(const std::string& text) const
{
    return regex_.search(normalize_string_for_regex(keeps_accents_ ? text : normalize_string(text)));
}

}
