#pragma once

#include "tarvik/geometry/bound_box.h"

#include <vector>

namespace tarvik {

// The parts of a line that somebody may search for on their own, as lines: what stands between punctuation or
// in brackets, words joined by a dash, and the line without the numbers and signs at its ends.
std::vector<BoundBox> phrases_of_line(const std::vector<BoundBox>& words);

}
