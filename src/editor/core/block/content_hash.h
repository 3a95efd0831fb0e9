#pragma once

#include "editor/core/block/block.h"

namespace tarvik::editor {

// The same for blocks with the same values and the same blocks inside, whatever their ids and classes. Files
// hold it, so it never changes.
std::string calculate_actions_hash(const std::vector<BlockPtr>& blocks);

}
