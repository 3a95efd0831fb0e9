#pragma once

#include "tarvik/pdf/font/character_maps.h"

#include <array>
#include <string>
#include <string_view>

// What the font files inside a PDF know of the meaning of their glyphs.
namespace tarvik::pdf {

// The names that a Type 1 font, also a compact one, gives to the glyphs of its codes.
std::array<std::string, 256> glyph_names(std::string_view program);

// From the glyphs of a TrueType font to the characters that its `cmap` table leads there; empty for one
// without that table. Throws PDFTextExtractionError when the table has nothing that can be read.
UnicodeMap truetype_characters(std::string_view program, const std::string& font_name);

}
