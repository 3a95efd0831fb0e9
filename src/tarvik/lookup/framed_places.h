#pragma once

#include "tarvik/geometry/bound_box.h"
#include "tarvik/image/screen.h"

#include <vector>

namespace tarvik {

// What has a frame of its own like a field, or another colour than all around it, on the row of a text and
// inside the area. Cells of a table, which share their lines, have none. From left to right.
std::vector<BoundBox> framed_places_beside(const Area& text, const Area& where, const Screen& screen);

}
