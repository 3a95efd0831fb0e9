/*
 * Gathers a block and its later siblings, level by level going up, so that the list keeps the
 * order of running.
 */
#include "editor/core/run/backtrack_list.h"

#include <algorithm>
#include <ranges>

namespace tarvik::editor {

std::vector<BlockPtr> create_backtrack_list(const BlockPtr& start, bool to_end_of_scenario)
{
    std::vector<BlockPtr> list{start};
    for (const Block* block = start.get(); block->parent(); block = block->parent()) {
        const Block& around = *block->parent();
        // From place 1, `drop` skips 0 and 1, so the copy begins at 2.
        if (around.type().execute_children_policy == ActionExecuteChildrenPolicy::ALL)
            std::ranges::copy(around.children() | std::views::drop(block->place() + 1),
                              std::back_inserter(list));
        if (!to_end_of_scenario)
            break;
    }
    return list;
}

}
