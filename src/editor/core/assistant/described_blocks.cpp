#include "editor/core/assistant/described_blocks.h"

#include "tarvik/base/printed.h"

#include <algorithm>

namespace tarvik::editor {

namespace {

void add(const std::vector<BlockPtr>& siblings, std::vector<BlockPtr>& all)
{
    for (const BlockPtr& block : siblings) {
        all.push_back(block);
        add(described_children(*block), all);
    }
}

std::string compute_fingerprint(const Block& block)
{
    std::string text = block.type().key.name + "|" + block.caption().toStdString();
    try {
        for (const auto& [label, value] : block.info())
            text += "|" + printed(label) + printed(value);
    } catch (const std::exception&) { // a value is missing; then the tree shows none either
    }
    return text;
}

}

std::vector<BlockPtr> described(const std::vector<BlockPtr>& siblings)
{
    std::vector<BlockPtr> blocks;
    std::ranges::copy_if(siblings, std::back_inserter(blocks),
                         [](const BlockPtr& block) { return block->type().include_in_serialization; });
    return blocks;
}

std::vector<BlockPtr> described_children(const Block& block)
{
    return block.type().stores_children ? described(block.children()) : std::vector<BlockPtr>();
}

std::vector<BlockPtr> walk_actions(const std::vector<BlockPtr>& blocks)
{
    std::vector<BlockPtr> all;
    add(described(blocks), all);
    return all;
}

Fingerprints snapshot_fingerprints(const std::vector<BlockPtr>& blocks)
{
    Fingerprints fingerprints;
    for (const BlockPtr& block : walk_actions(blocks))
        fingerprints[block->unique_id()] = compute_fingerprint(*block);
    return fingerprints;
}

std::set<std::string> diff_fingerprints(const Fingerprints& before, const Fingerprints& now)
{
    std::set<std::string> changed;
    for (const auto& [id, fingerprint] : now)
        if (auto found = before.find(id); found == before.end() || found->second != fingerprint)
            changed.insert(id);
    for (const auto& [id, fingerprint] : before)
        if (!now.contains(id))
            changed.insert(id);
    return changed;
}

}
