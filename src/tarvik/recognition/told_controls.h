#pragma once

#include "tarvik/geometry/bound_box.h"

#include <vector>

namespace tarvik {

// What was recognised on a screen, put right by what the target itself tells of its fields and switches:
// those that were missed join the others, and what was taken for something else becomes what it is. The
// places of their labels come along as inner boxes, and the labels of what is out of view as texts.
std::vector<BoundBox> with_told_controls(std::vector<BoundBox> recognised, const std::vector<BoundBox>& told);

bool holds_most_of(const Area& area, const Area& part);

}
