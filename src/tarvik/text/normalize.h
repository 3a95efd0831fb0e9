#pragma once

#include <set>
#include <string>
#include <string_view>

namespace tarvik {

// The usual ASCII form of every character: "Zlutoucky kun", "EUR"; nothing for what has none.
std::string to_ascii(std::string_view text);

// How texts of a screen and searched texts are compared: ASCII, without the wide signs at the ends that a
// recogniser makes of icons, every sign that is no letter or digit as a word of its own, single blanks. Costs
// less than it would to remember results.
std::string normalize_string(std::string_view text);

// The ASCII forms of the wide signs that stay when they stand alone. All threads share them.
std::set<std::string> unidecoded_chars();
bool is_unidecoded_char(std::string_view ascii_form);
void add_whitelist_unidecode_symbol(std::string_view symbol); // throws UnicodeError when it is not ASCII
std::string added_unidecode_symbols(); // with blanks between them; what was found without them may differ

// The text as patterns from normalize_regex expect it: every sign between two blanks of its own.
std::string normalize_string_for_regex(std::string_view text);

}
