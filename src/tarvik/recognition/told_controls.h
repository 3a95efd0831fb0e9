#pragma once

#include "tarvik/geometry/bound_box.h"

#include <vector>

namespace tarvik {

// What was recognised on a screen, put right by what the target itself tells of its fields and switches:
// those that were missed join the others, and what was taken for something else becomes what it is. The
// places of their labels come along as inner boxes, the labels of what is out of view as texts, and open
// lists as windows: there are no fields in them.
std::vector<BoundBox> with_told_controls(std::vector<BoundBox> recognised, const std::vector<BoundBox>& told);

// The captions of buttons that tell them, and the words that were read, without those in such a button.
std::vector<BoundBox> told_captions(const std::vector<BoundBox>& controls);
std::vector<BoundBox> without_told_captions(std::vector<BoundBox> words,
                                            const std::vector<BoundBox>& controls);

bool is_in_told_list(const Area& box, const std::vector<BoundBox>& told);

bool holds_most_of(const Area& area, const Area& part);

}
