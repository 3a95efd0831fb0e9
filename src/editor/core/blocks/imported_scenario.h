#pragma once

#include "editor/core/block/block.h"

namespace tarvik::editor {

// The blocks of another project's file, for a block that imports them. None, and a logged error, when the
// file is missing, can't be read, or imports itself on some way.
std::vector<BlockPtr> load_scenario_children(const Block& importing);
// Throws an error that says why the steps are missing.
void check_import(const Block& importing);

// Gives an importing block the blocks that its file holds now.
void reload_imported(Block& importing);

}
