#pragma once

#include "editor/core/block/block.h"

#include <map>

// The blocks of a scenario that the AI service hears of: all but the insertion cursor and what stands inside
// an imported scenario.
namespace tarvik::editor {

std::vector<BlockPtr> described(const std::vector<BlockPtr>& siblings);
std::vector<BlockPtr> described_children(const Block& block);
// With everything inside them, in the order of the tree.
std::vector<BlockPtr> walk_actions(const std::vector<BlockPtr>& blocks);

// What a block shows in its tree, as a text that differs once any of it does. A change between two moments
// means that a description may no longer fit.
using Fingerprints = std::map<std::string, std::string>;                 // by the ids of the blocks
Fingerprints snapshot_fingerprints(const std::vector<BlockPtr>& blocks); // and of all inside them
std::set<std::string> diff_fingerprints(const Fingerprints& before,
                                        const Fingerprints& now); // new and lost too

}
