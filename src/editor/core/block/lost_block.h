#pragma once

#include "editor/core/block/block.h"

namespace tarvik::editor {

// Stands for a stored block that this version of the editor does not know: its class, or what is set for one
// of its parameters. It keeps everything that is needed to build the block again, and files hold it as it
// came.
const BlockType& lost_block();

// `key` is the class of the stored block; that of a placeholder, when one is read again.
BlockPtr keep_lost_block(const ClassKey& key, ParameterValues values, std::vector<BlockPtr> children,
                         std::string unique_id);
BlockPtr rebuild_lost_block(Block& lost); // null when it is still unknown

struct StoredForm
{
    ClassKey key;
    ParameterValues values;
};
StoredForm before_it_was_lost(const Block& lost);

}
