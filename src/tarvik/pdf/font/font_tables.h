#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>

// Made by make_font_tables.py.
namespace tarvik::pdf {

struct GlyphName
{
    std::string_view name, text;
};
extern const GlyphName GLYPH_NAMES[]; // by name
extern const std::size_t GLYPH_NAME_COUNT;

// The character of each code, 0 for none.
extern const char16_t STANDARD_ENCODING[256], MAC_ROMAN_ENCODING[256], WIN_ANSI_ENCODING[256];
extern const char16_t SYMBOL_ENCODING[256], DINGBATS_ENCODING[256];

struct GlyphWidth
{
    char16_t character;
    std::uint16_t width; // in thousandths of the font size, as the heights below
};

struct StandardFont
{
    std::string_view name;
    int ascent, descent;
    std::span<const GlyphWidth> widths; // by character
};
extern const StandardFont STANDARD_FONTS[14];

}
