#pragma once

#include "editor/core/block/block.h"
#include "tarvik/record/enumeration.h"

// Changes of a scenario's tree by the ids of its blocks. Each tells whether it was possible; if not, nothing
// has changed. The branches of a condition stay where they are.
namespace tarvik::editor {

#define EDITOR_DROP_POSITIONS(X) X(BEFORE, "before") X(AFTER, "after") X(INSIDE, "inside")
TARVIK_TEXT_ENUMERATION(DropPosition, EDITOR_DROP_POSITIONS)

bool is_structural(const Block& block); // such as a condition's branch

bool replace_in_tree(Block& root, std::string_view id, BlockPtr replacement);
bool remove_from_tree(Block& root, std::string_view id);
bool insert_relative(Block& root, std::string_view anchor, bool after, BlockPtr block);

// Where a new block shall go: behind another one, or into an empty one, which then is both.
struct InsertionPlace
{
    std::string after, parent;
    bool operator==(const InsertionPlace&) const = default;
};
inline const std::string TOP_ANCHOR_UID = "__top__"; // above the first block; no block has this id

bool insert_at(Block& root, const InsertionPlace& place, BlockPtr block); // at the end when `after` is gone

bool move_in_tree(Block& root, std::string_view id, std::string_view target, DropPosition position);

std::vector<std::string> collect_tree_ids(const Block& root); // of all blocks inside it, in their order

}
