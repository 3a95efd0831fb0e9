#pragma once

#include "editor/core/block/block.h"

namespace tarvik::editor {

// Stands for a stored block whose class this version of the editor does not know. It keeps everything that is
// needed to build the block again.
const BlockType& lost_block();

// `key` is the class of the stored block; that of a placeholder, when one is read again.
BlockPtr keep_lost_block(const ClassKey& key, ParameterValues values, std::vector<BlockPtr> children,
                         std::string unique_id);
BlockPtr rebuild_lost_block(Block& lost); // null when its class is still unknown

}
