#pragma once

#include "editor/core/blocks/block_type.h"

// Each family of blocks tells its classes, in the order in which the menus meet them.
namespace tarvik::editor {

std::vector<const BlockType*> mouse_blocks();

}
