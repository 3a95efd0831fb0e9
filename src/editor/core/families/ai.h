#pragma once

#include "editor/core/blocks/block.h"

// The block "Prompt Actions" keeps what the user asked of the AI, and the blocks that the AI made of it.
namespace tarvik::editor {

const BlockType& prompt_block();

// Puts an answer of the AI into it, in place of the blocks inside. From then on the block knows whether the
// user has changed them.
void set_generated_actions(Block& prompt, std::vector<BlockPtr> actions);
bool are_as_generated(const Block& prompt);

}
