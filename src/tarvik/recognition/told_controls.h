#pragma once

#include "tarvik/geometry/bound_box.h"

#include <vector>

namespace tarvik {

// What was recognised on a screen, put right by what the target itself tells of its fields and switches:
// those that were missed join the others, and what was taken for something else becomes what it is. The
// places of their labels come along as inner boxes, the labels of what is out of view as texts, and open
// lists as windows: there are no fields in them.
std::vector<BoundBox> with_told_controls(std::vector<BoundBox> recognised, const std::vector<BoundBox>& told);

bool is_in_told_list(const Area& box, const std::vector<BoundBox>& told);

bool holds_most_of(const Area& area, const Area& part);

}
