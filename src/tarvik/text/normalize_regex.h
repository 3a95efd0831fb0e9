#pragma once

#include <string>
#include <string_view>

namespace tarvik {

// Rewrites a pattern that was written for a text as a person reads it, so that it fits the same text after
// normalize_string and normalize_string_for_regex: whatever can match a sign takes the blanks around it too.
//
// A pattern that starts with REGEX_FORCE_UNICODE_FLAG is for texts that keep their accents: it throws
// UnicodeError unless `ignore_unicode` is false. Throws RegexError for a pattern that the engine refuses, and
// ValueError for notations that cannot be rewritten.
std::string normalize_regex(std::string_view regex, bool ignore_unicode = true);

// A sign with a blank beside it, such as ": ", that keeps a pattern from matching any normalised text. Empty
// when there is none.
std::string blank_beside_sign(std::string_view regex);

}
