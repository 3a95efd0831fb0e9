#pragma once

#include "tarvik/search/search_object.h"

#include <functional>
#include <optional>
#include <vector>

namespace tarvik {

class Screen;

// The lists of boxes that may answer a search, one after another; nothing = no more. None is empty, and each
// is searched only when it is asked for. An Or has one for each alternative that is there, everything else
// one.
using Candidates = std::function<std::optional<std::vector<BoundBox>>()>;

// The one box at the index, -1 being the last one; all boxes without an index. Throws ElementIndexError when
// there are boxes, but not as many.
std::vector<BoundBox> select_element_by_element_index(const SearchTarget& object, std::vector<BoundBox> boxes,
                                                      std::optional<int> element_index, const Screen& screen);

}
