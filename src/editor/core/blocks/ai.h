#pragma once

#include "editor/core/block/block.h"

// The block "Prompt Actions" keeps what the user asked of the AI, and the blocks that the AI made of it.
namespace tarvik::editor {

const BlockType& prompt_block();

// Whether the user has left the blocks alone since the prompt was last in step with them.
bool are_as_generated(const Block& prompt);

// Blocks at one moment: copies with the same ids, inside a block of their own.
BlockPtr snapshot(const std::vector<BlockPtr>& blocks);
// As the value of a prompt keeps it in "original_actions". Null stands for none.
Value kept(const BlockPtr& snapshot);
BlockPtr snapshot_in(const Value& kept);

// While a prompt was edited, the AI may have made blocks for it. They come with the new value, in "actions",
// and belong into the place of those that stand. Takes them out of it; nothing when there are none.
std::optional<std::vector<BlockPtr>> take_new_actions(Block& block);

}
