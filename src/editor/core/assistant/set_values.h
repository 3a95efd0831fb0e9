#pragma once

#include "editor/core/block/block.h"

namespace tarvik::editor {

// What a proposal sets on a block, for those who shall accept it: "Text: hello → goodbye", a line for each
// parameter. `before` is the block as it stands; null for a new one.
QString set_values(const Block* before, const Block& after);

}
