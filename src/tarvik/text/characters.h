#pragma once

namespace tarvik {

// Classes of characters by their Unicode properties.
bool is_white_space(char32_t c);
bool is_alphanumeric(char32_t c); // letters, and whatever means a number
bool is_upper_case(char32_t c);
bool is_lower_case(char32_t c);
bool is_digit(char32_t c);
bool is_special(char32_t c); // what the pattern ([^\w\s]|_) matches

}
