/*
 * Flattens the tree of blocks into rows, depth first, and derives all geometry from a block's row
 * and level. A row is an index into nodes_, and all rows are equally high, so that finding the
 * rows of an area takes a division and no search. Nothing changes after construction; another
 * state of folding needs another layout.
 */
#include "editor/ui/diagram/diagram_layout.h"

#include "editor/core/tree/command_tree.h"

#include <algorithm>
#include <cmath>

namespace tarvik::editor {

namespace {

constexpr double ROW = LAYOUT.node_height + LAYOUT.v_spacing;

}

DiagramLayout::DiagramLayout(const Block& root, const IsExpanded& is_expanded)
{
    add_children(root, -1, 0, is_expanded);
}

void DiagramLayout::add_children(const Block& around, int parent, int level, const IsExpanded& is_expanded)
{
    for (const BlockPtr& block : around.children()) {
        if (is_cursor(*block))
            continue;
        const int row = static_cast<int>(nodes_.size());
        // Each further sibling overwrites this, so the last one remains. The parent is kept as an
        // index because push_back() may move the nodes.
        if (parent >= 0)
            nodes_[static_cast<std::size_t>(parent)].last_child = row;
        // A block with nothing but cursors inside counts as empty and can't be collapsed.
        const bool has_children =
            !std::ranges::all_of(block->children(), [](const BlockPtr& child) { return is_cursor(*child); });
        const bool is_collapsed = has_children && !is_expanded(*block);
        nodes_.push_back({.block = block,
                          .level = level,
                          .parent = parent,
                          .has_children = has_children,
                          .is_collapsed = is_collapsed});
        deepest_level_ = std::max(deepest_level_, level);
        if (!is_collapsed)
            add_children(*block, row, level + 1, is_expanded);
    }
}

int DiagramLayout::row_of(const Block* block) const
{
    const auto found = std::ranges::find(nodes_, block, [](const Node& node) { return node.block.get(); });
    return found == nodes_.end() ? -1 : static_cast<int>(found - nodes_.begin());
}

QRectF DiagramLayout::place(int row) const
{
    return {LAYOUT.start_x + LAYOUT.h_spacing * nodes_[static_cast<std::size_t>(row)].level,
            LAYOUT.start_y + ROW * row, LAYOUT.node_width, LAYOUT.node_height};
}

QRectF DiagramLayout::bounds() const
{
    if (nodes_.empty())
        return {};
    // No spacing follows the last row: 3 nodes take 3 * 44 - 8 = 124 px.
    return {LAYOUT.start_x, LAYOUT.start_y, LAYOUT.h_spacing * deepest_level_ + LAYOUT.node_width,
            ROW * static_cast<double>(nodes_.size()) - LAYOUT.v_spacing};
}

std::pair<int, int> DiagramLayout::rows_in(const QRectF& area) const
{
    // The gap below a node belongs to its row: y = 80 gives row 0, whose node ends at 76. floor()
    // matters above the first row, where a plain cast would turn -0.2 into row 0. An area beyond
    // either end, or an empty layout, yields first > last, so that loops over the rows do nothing.
    const auto row_at = [](double y) { return static_cast<int>(std::floor((y - LAYOUT.start_y) / ROW)); };
    return {std::max(row_at(area.top()), 0),
            std::min(row_at(area.bottom()), static_cast<int>(nodes_.size()) - 1)};
}

}
