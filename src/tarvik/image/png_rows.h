#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace tarvik {

// The PNG file of a picture that may be too large to be held whole: `row` gives its rows from top to bottom,
// three bytes for each pixel, red, green and blue. Throws ImageError.
std::string encode_png_rows(int width, int height, const std::function<const std::uint8_t*(int)>& row);

}
