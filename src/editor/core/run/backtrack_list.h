#pragma once

#include "editor/core/block/block.h"

namespace tarvik::editor {

// A block with what runs after it, up to the end of the one around it, or of the scenario. Of a condition
// only one branch runs, so the other one does not follow.
std::vector<BlockPtr> create_backtrack_list(const BlockPtr& start, bool to_end_of_scenario);

}
