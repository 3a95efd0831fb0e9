#pragma once

#include <string>
#include <string_view>

// The parts of a mail's header, in the form in which they travel: ASCII, in lines of a bearable length.
namespace tarvik {

// Throws ValueError for a line break or a NUL, behind which a text could go on as a header or command of its
// own.
void require_one_line(std::string_view what, std::string_view text);

// "=?utf-8?q?Faktura_=C4=8D=2E_1?=", in several lines when it is long.
std::string encoded_words(std::string_view text);

// Ann Smith <ann@example.com>
std::string display_form(std::string_view name, std::string_view address);

// "To: a, b" and its line end; long lists go on in further lines.
std::string header_line(std::string_view name, std::string_view value);

// filename="my file.txt" or, when it is not ASCII, filename*=utf-8''...
std::string header_parameter(std::string_view name, std::string_view value);
bool is_token(std::string_view text); // stands in a header without quotes

}
