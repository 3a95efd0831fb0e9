#pragma once

#include "editor/core/block/block.h"

#include <initializer_list>
#include <vector>

namespace tarvik::editor {

// Blocks that run one after another; or a single one of which only the rest runs, from a block inside it on.
class BlocksToRun
{
public:
    BlocksToRun(std::vector<BlockPtr> blocks) : blocks_(std::move(blocks)) {}
    BlocksToRun(std::initializer_list<BlockPtr> blocks) : blocks_(blocks) {}

    // To the end of the scenario, or of the block around the first one; of a loop that ends its present pass.
    static BlocksToRun from(const BlockPtr& first, bool to_end_of_scenario);

    bool empty() const { return blocks_.empty(); }
    auto begin() const { return blocks_.begin(); }
    auto end() const { return blocks_.end(); }
    const BlockPtr& first() const { return first_; } // null when it is the first one of all
    bool are_there() const;                          // false when the first one was taken out meanwhile

private:
    std::vector<BlockPtr> blocks_;
    BlockPtr first_;
};

}
