#pragma once

#include "tarvik/geometry/bound_box.h"

#include <optional>
#include <variant>
#include <vector>

namespace tarvik {

// What a robot's search gives: nothing, a box, the boxes of one search object, or one such list for each.
using GetResult =
    std::variant<std::monostate, BoundBox, std::vector<BoundBox>, std::vector<std::vector<BoundBox>>>;

std::vector<BoundBox> convert_get_result_to_list(GetResult result);

// Throws ValueError when there are several.
std::optional<BoundBox> convert_get_result_to_box(GetResult result);

std::vector<BoundBox> convert_to_word_boxes(const std::vector<BoundBox>& lines);

}
