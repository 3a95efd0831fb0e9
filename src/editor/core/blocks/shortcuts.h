#pragma once

#include "editor/core/block/block_type.h"

#include <span>

namespace tarvik::editor {

// Keys that add a block, wherever the user is in the main window.
struct BlockShortcut
{
    const char* keys;
    const BlockType* action_class;
    bool takes_element; // works on the element below the mouse pointer, if there is one
};
std::span<const BlockShortcut> ALL_ACTION_SHORTCUTS();

const char* shortcut_of(const BlockType& action_class); // empty when it has none

}
