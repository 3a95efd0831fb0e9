/*
 * Edits a tree of blocks in place, finding the blocks by id. Each operation looks up its blocks
 * and checks that their parents permit the change before it touches the tree, so a refusal leaves
 * all as it was. insert_at builds on insert_relative, and find_inside keeps the root itself out of
 * reach.
 */
#include "editor/core/assistant/tree_operations.h"

namespace tarvik::editor {

namespace {

// Any block inside `root`, which itself stays where it is.
BlockPtr find_inside(Block& root, std::string_view id)
{
    BlockPtr found = root.find_unique_id(id);
    return found.get() == &root ? nullptr : found;
}

// Climbs from the inner block to the root, so a block also holds itself, and null is held by none.
bool holds(const Block& block, const Block* inner)
{
    while (inner && inner != &block)
        inner = inner->parent();
    return inner == &block;
}

}

bool is_structural(const Block& block)
{
    return block.parent() && !block.parent()->type().modify_children;
}

bool replace_in_tree(Block& root, std::string_view id, BlockPtr replacement)
{
    BlockPtr old = find_inside(root, id);
    if (!old)
        return false;
    Block& parent = *old->parent();
    // Read before the removal, while the old block still has its place among the children.
    const std::size_t place = old->place();
    parent.remove_child(*old);
    parent.insert_children(place, {std::move(replacement)});
    return true;
}

bool remove_from_tree(Block& root, std::string_view id)
{
    BlockPtr block = find_inside(root, id);
    if (!block || is_structural(*block))
        return false;
    block->parent()->remove_child(*block);
    return true;
}

bool insert_relative(Block& root, std::string_view anchor, bool after, BlockPtr block)
{
    BlockPtr neighbour = find_inside(root, anchor);
    if (!neighbour || is_structural(*neighbour))
        return false;
    neighbour->parent()->insert_children(neighbour->place() + (after ? 1 : 0), {std::move(block)});
    return true;
}

bool insert_at(Block& root, const InsertionPlace& place, BlockPtr block)
{
    if (!place.parent.empty()) {
        BlockPtr parent = root.find_unique_id(place.parent);
        if (!parent || !parent->type().modify_children)
            return false;
        parent->add_child(std::move(block));
    } else if (place.after == TOP_ANCHOR_UID)
        root.insert_children(0, {std::move(block)});
    else if (!insert_relative(root, place.after, true, block))
        root.add_child(std::move(block));
    return true;
}

bool move_in_tree(Block& root, std::string_view id, std::string_view target, DropPosition position)
{
    BlockPtr block = find_inside(root, id), goal = root.find_unique_id(target);
    // A goal that is the block itself or lies inside it is refused, as it would leave the tree
    // together with the block.
    if (!block || !goal || is_structural(*block) || holds(*block, goal.get()))
        return false;
    const bool is_inside = position == DropPosition::INSIDE;
    if (is_inside ? !goal->type().modify_children : goal.get() == &root || is_structural(*goal))
        return false;
    block->parent()->remove_child(*block);
    if (is_inside)
        goal->add_child(block);
    else
        goal->parent()->insert_children(goal->place() + (position == DropPosition::AFTER ? 1 : 0), {block});
    return true;
}

std::vector<std::string> collect_tree_ids(const Block& root)
{
    std::vector<std::string> ids;
    for (const BlockPtr& child : root.children())
        child->visit([&](Block& block) { ids.push_back(block.unique_id()); });
    return ids;
}

}
