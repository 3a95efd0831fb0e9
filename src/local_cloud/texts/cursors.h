#pragma once

#include "local_cloud/texts/line_picture.h"
#include "local_cloud/texts/line_reader.h"

namespace tarvik::local_cloud {

// A text cursor that touches a digit makes another letter of it. Reads the lines in which one may stand also
// without it, and keeps that where it is the better text.
void take_out_cursors(std::vector<DrawnLine>& lines, std::vector<std::vector<Letter>>& letters,
                      const Ink& ink, LineReader& reader);

}
