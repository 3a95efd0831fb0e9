#pragma once

#include <optional>
#include <string>

namespace tarvik {

// Whether a field that shows this text holds what was typed into it. It may write a value in its own way, as
// 1,250.00 EUR for 1250 or 03.04.2027 for 3.4.27, put signs between and complete the text, but not lose any
// of it. Blanks don't count, nor do capitals and letters that recognition takes for each other. What it held
// before completes nothing.
bool shows_typed(const std::string& shown, const std::string& typed, const std::string& former = "");

// The same where it was typed behind what the field held: it has to stand last, but for a unit behind a
// number. What was there before may have been a hint, which goes.
bool shows_added(const std::string& shown, const std::string& former, const std::string& typed);

// Whether the ends are the same, but for letters that are cut where the text comes into sight.
bool has_same_end(const std::string& shown, const std::string& text);

// Whether a text may have its beginning out of sight. What a field drops is nowhere in it: 50 is no end of
// -50.
bool is_end_of(const std::string& shown, const std::string& text);

// Only the digits with their sign and decimals: "7.5 kg" and "2.895,30 kg" go as 7.5 and 2895,30 into a field
// that shows the unit itself, as `held` does, and refuses the rest. People don't notice that it ignores those
// keys. Nothing where that changes nothing, or the field may take it for another number.
std::optional<std::string> plain_number(const std::string& text, const std::string& held);

// Whether nobody but the field itself can tell: recognition doesn't know all letters and overlooks thin ones.
bool may_be_misread(const std::string& shown, const std::string& text);

// As `shows_typed` and `shows_added`, once the field has read the text behind an Enter. People type dates and
// times in short, as "tomorrow" or 9 for 09:00, and the number of a customer for the name.
bool shows_entered(const std::string& shown, const std::string& former, const std::string& typed);

// Whether a text may have its end out of sight.
bool is_start_of(const std::string& shown, const std::string& text);

}
