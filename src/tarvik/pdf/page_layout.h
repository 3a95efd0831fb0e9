#pragma once

#include "tarvik/geometry/bound_box.h"
#include "tarvik/geometry/structured_text.h"
#include "tarvik/pdf/page_content.h"

#include <span>
#include <vector>

namespace tarvik::pdf {

using Lines = std::vector<std::span<const PlacedGlyph>>;

// The glyphs of a page, from top to bottom. Only what was drawn one behind the other can stand on one line.
Lines lines_of(const PageContent& page);

// Each run of letters and digits, and each sign alone. A text in `skip_chars` only separates.
std::vector<BoundBox> words_of(const Lines& lines, const PixelGrid& grid,
                               const std::vector<std::string>& skip_chars);
std::vector<structured::Char> characters_of(const Lines& lines, const PixelGrid& grid);

}
