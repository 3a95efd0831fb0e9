#pragma once

#include "tarvik/geometry/bound_box.h"

#include <string>
#include <vector>

namespace tarvik {

// Captions that are the text but for being broken into two lines, as those below pictures often are. Rows of
// a table are none. `lines` are all texts of the screen.
std::vector<BoundBox> find_broken_captions(const std::string& text, const std::vector<BoundBox>& lines);

}
