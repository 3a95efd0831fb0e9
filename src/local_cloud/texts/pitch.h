#pragma once

#include "local_cloud/texts/line_picture.h"
#include "local_cloud/texts/line_reader.h"

#include <optional>

namespace tarvik::local_cloud {

// How far the letters of a fixed-pitch font are apart, whatever their widths; nothing in other fonts. Digits
// without a blank among them look the same in both.
std::optional<double> pitch_of(const std::vector<Letter>& letters);

struct DividedLine
{
    TextLine line;
    std::vector<Letter> letters; // of all its parts
};

// A blank of such a font, with the room beside a full stop, may be wider than its letters are high. Takes the
// lines that it has divided, of those from `first` on, and gives them whole.
std::vector<DividedLine> take_divided_lines(std::vector<DrawnLine>& lines,
                                            std::vector<std::vector<Letter>>& letters, std::size_t first,
                                            const Ink& ink);

}
