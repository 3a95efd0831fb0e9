#pragma once

#include <string>
#include <string_view>

// Texts as Windows has them.
namespace tarvik {

std::u16string to_utf16(std::string_view text);
std::string from_utf16(std::u16string_view text);

}
