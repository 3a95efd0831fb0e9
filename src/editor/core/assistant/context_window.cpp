/*
 * Narrows a scenario to the blocks around the user's edits. The edited blocks are found by
 * comparing the lines of the text, a window is laid around them in the order of walk_actions, and
 * the tree is then copied with just these blocks, their parents and structural blocks. When the
 * limit is 0 or no edited block is found, the given blocks themselves come back. Callers may thus
 * get originals or copies, and should tell blocks by their ids, which the copies keep.
 */
#include "editor/core/assistant/context_window.h"

#include "editor/core/assistant/described_blocks.h"
#include "editor/core/assistant/tree_operations.h"

#include <algorithm>

namespace tarvik::editor {

namespace {

using Ids = std::set<std::string>;

// The block of the line at this place, or of the nearest one that shows a block.
Ids uids_near_line(const std::vector<std::string>& ids, std::ptrdiff_t place)
{
    const std::ptrdiff_t size = std::ssize(ids);
    // A place behind the last line counts as the last line. Without lines the loop doesn't run and
    // the result is empty.
    place = std::min(place, size - 1);
    for (std::ptrdiff_t distance = 0; distance < size; ++distance)
        for (std::ptrdiff_t near : {place - distance, place + distance})
            if (near >= 0 && near < size && !ids[std::size_t(near)].empty())
                return {ids[std::size_t(near)]};
    return {};
}

// The blocks of the lines that differ, when there are as many lines as before.
Ids find_dirty_uids(const ViewText& before, const QStringList& after)
{
    Ids dirty;
    for (qsizetype i = 0; i < after.size(); ++i)
        if (before.lines[i] != after[i] && !before.ids[std::size_t(i)].empty())
            dirty.insert(before.ids[std::size_t(i)]);
    return dirty;
}

Ids edited_blocks(const ViewText& before, const QStringList& after)
{
    constexpr std::size_t TOO_MANY_TO_FOCUS = 5;
    if (before.lines.size() == after.size()) {
        Ids dirty = find_dirty_uids(before, after);
        // Up to four changed blocks are focused on. From five on the set is empty, which makes
        // resolve_context_scope keep the whole scenario.
        return dirty.size() < TOO_MANY_TO_FOCUS ? dirty : Ids();
    }
    // Once lines were added or removed, those behind the first difference no longer pair up, so
    // only that place is used.
    const auto difference = std::ranges::mismatch(before.lines, after);
    const bool is_at_end = difference.in1 == before.lines.end() || difference.in2 == after.end();
    return uids_near_line(before.ids, is_at_end ? 0 : difference.in1 - before.lines.begin());
}

// From `limit` blocks before the first of the edited ones to as many behind the last.
std::vector<BlockPtr> window(const std::vector<BlockPtr>& blocks, const Ids& edited, std::size_t limit)
{
    const std::vector<BlockPtr> all = walk_actions(blocks);
    auto is_edited = [&](const BlockPtr& block) { return edited.contains(block->unique_id()); };
    const auto first = std::ranges::find_if(all, is_edited);
    if (first == all.end())
        return {};
    // base() of the reverse iterator points one behind the last edited block, which makes it the
    // exclusive end of the range.
    const auto behind_last = std::find_if(all.rbegin(), all.rend(), is_edited).base();
    // Both sides stop at the ends of the list. Of 10 blocks with 1 and 4 edited, a limit of 2
    // gives blocks 0 to 6, including the unedited ones between.
    const auto before = std::min<std::ptrdiff_t>(first - all.begin(), std::ptrdiff_t(limit));
    const auto behind = std::min<std::ptrdiff_t>(all.end() - behind_last, std::ptrdiff_t(limit));
    return {first - before, behind_last + behind};
}

std::set<const Block*> with_their_parents(const std::vector<BlockPtr>& blocks)
{
    std::set<const Block*> kept;
    // The climb stops at a block that is already kept, because its parents were added along with
    // it.
    for (const BlockPtr& block : blocks)
        for (const Block* outer = block.get(); outer && kept.insert(outer).second;)
            outer = outer->parent();
    return kept;
}

// A condition keeps both branches.
std::vector<BlockPtr> pruned(const std::vector<BlockPtr>& blocks, const std::set<const Block*>& kept)
{
    std::vector<BlockPtr> copies;
    // A block is reached only through a copied parent, so the kept set must hold all parents, or
    // nested blocks would be lost.
    for (const BlockPtr& block : blocks)
        if (kept.contains(block.get()) || is_structural(*block))
            copies.push_back(Block::create(block->type(), block->values(),
                                           pruned(described_children(*block), kept), block->unique_id()));
    return copies;
}

}

std::vector<BlockPtr> resolve_context_scope(const std::vector<BlockPtr>& blocks, std::size_t limit,
                                            const ViewText& before, const QStringList& after)
{
    if (limit == 0)
        return blocks;
    const std::vector<BlockPtr> near = window(blocks, edited_blocks(before, after), limit);
    return near.empty() ? blocks : pruned(blocks, with_their_parents(near));
}

}
