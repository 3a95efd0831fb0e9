#pragma once

#include "tarvik/pdf/font/font_tables.h"

#include <optional>
#include <string>
#include <string_view>

namespace tarvik::pdf {

// The text that a glyph's name stands for, such as "Aacute", "f_i", "uni20AC" or "a.small"; empty when it
// tells nothing.
std::string text_of_glyph(std::string_view name);

// The font of the 14 standard ones that a name means, also "Arial,Bold" and other names of common fonts; null
// for all others.
const StandardFont* standard_font(std::string_view name);

// Whose widths a font is given that has none of its own and no known name.
const StandardFont& similar_standard_font(std::string_view name);

// Of one character, in font sizes; nothing when the font lacks it.
std::optional<double> glyph_width(const StandardFont& font, char32_t character);

std::string normalize_font_name(std::string name); // Arial,Bold and Arial_Bold become Arial-Bold
bool is_serif_font(const std::string& name);
bool is_symbolic_font(const std::string& name);

}
