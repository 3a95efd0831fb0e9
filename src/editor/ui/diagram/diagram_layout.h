#pragma once

#include "editor/core/block/block.h"

#include <QRectF>

#include <functional>

namespace tarvik::editor {

struct LayoutConfig // in px at 100 %
{
    double start_x = 40, start_y = 40;
    double node_width = 220, node_height = 36;
    double h_spacing = 100; // from a block to those inside it
    double v_spacing = 8;
};
inline constexpr LayoutConfig LAYOUT;

// Where the blocks of a scenario stand in its diagram: each in a row of its own, in the order of the tree,
// and further to the right than the block around it.
class DiagramLayout
{
public:
    struct Node
    {
        BlockPtr block;
        int level = 0;
        int parent = -1;     // its row; none for those of the scenario itself
        int last_child = -1; // that is shown
        bool has_children = false, is_collapsed = false;
    };
    using IsExpanded = std::function<bool(const Block&)>;

    DiagramLayout() = default;
    DiagramLayout(const Block& root, const IsExpanded& is_expanded);

    const std::vector<Node>& nodes() const { return nodes_; } // by rows
    int row_of(const Block* block) const;                     // -1 when it isn't shown

    QRectF place(int row) const;
    QRectF bounds() const; // of all nodes
    // The first and the last row that touch the area.
    std::pair<int, int> rows_in(const QRectF& area) const;

private:
    void add_children(const Block& around, int parent, int level, const IsExpanded& is_expanded);

    std::vector<Node> nodes_;
    int deepest_level_ = 0;
};

}
