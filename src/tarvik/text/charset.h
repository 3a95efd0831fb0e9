#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace tarvik {

// A text in the encoding that a mail or a web page names, as UTF-8: what is no text in it becomes U+FFFD.
// Nothing for an encoding that nobody knows.
std::optional<std::string> decode_charset(std::string_view bytes, const std::string& charset);

}
