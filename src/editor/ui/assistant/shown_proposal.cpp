/*
 * Merges a proposal into a copy of the cards' present look, so that the preview can be drawn like
 * the scenario itself. The constructor does all the work: it marks created, updated and deleted
 * blocks, gives the first two their new texts, and then looks for the topmost change. Afterwards
 * the object is only read.
 */
#include "editor/ui/assistant/shown_proposal.h"

#include "editor/core/assistant/described_blocks.h"
#include "editor/core/assistant/operations.h"
#include "editor/core/assistant/set_values.h"
#include "editor/core/assistant/tree_operations.h"

namespace tarvik::editor {

ShownProposal::ShownProposal(const OperationsPreview& preview, const Block& root, const CardsLook& look,
                             const Descriptions& before_edits)
    : root_(preview.root), look_(look)
{
    const OperationResult& result = preview.result;
    // The blocks as they are now, by id, to compare updated ones with. An id that isn't there
    // yields null, which describe() accepts.
    std::map<std::string, BlockPtr> standing;
    for (const BlockPtr& block : walk_actions(root.children()))
        standing[block->unique_id()] = block;

    for (const BlockPtr& top : result.created)
        top->visit([&](Block& block) {
            mark(block, DiffState::CREATED);
            describe(block, nullptr, result.descriptions);
        });
    for (const BlockPtr& block : result.updated) {
        mark(*block, DiffState::UPDATED);
        const std::string& uid = block->unique_id();
        describe(*block, standing[uid].get(), result.descriptions);
        // Texts from before the user's edits take precedence. If "Wait 2 s" was edited to "Wait 5
        // s" and the proposal keeps that, comparing with the present text would show no change;
        // this way "Wait 2 s" appears as the old text. The comparison needs describe() to have
        // filled look_ already, while `look` still holds the earlier texts.
        const Descriptions& earlier = before_edits.contains(uid) ? before_edits : look.descriptions;
        if (auto old = earlier.find(uid);
            old != earlier.end() && old->second.high != look_.descriptions[uid].high)
            changes_[uid].old_text = QString::fromStdString(old->second.high);
    }
    for (const BlockPtr& top : result.deleted)
        top->visit([&](Block& block) { mark(block, DiffState::DELETED); });

    for (const BlockPtr& block : walk_actions(blocks()))
        if (first_change_.empty() && changes_.contains(block->unique_id()))
            first_change_ = block->unique_id();
}

// Structural blocks get no colour of their own but are still entered in changes_, so one of them
// can be the first change. Only the blocks around are unfolded; the block itself stays as it was.
void ShownProposal::mark(Block& block, DiffState state)
{
    changes_[block.unique_id()].state = is_structural(block) ? DiffState::NORMAL : state;
    for (const Block* around = block.parent(); around; around = around->parent())
        look_.folded.erase(around->unique_id());
}

void ShownProposal::describe(const Block& block, const Block* before, const Descriptions& proposed)
{
    const std::string& uid = block.unique_id();
    // A new entry starts out empty. An empty proposed text counts as none, and then the present
    // one stays, unless the type of the block changes.
    ActionDescription& shown = look_.descriptions[uid];
    if (auto found = proposed.find(uid); found != proposed.end() && !found->second.high.empty())
        shown.high = found->second.high;
    else if (before && &before->type() != &block.type())
        shown.high.clear(); // it tells of a block that gives way
    // What really happens, whatever the service says of it.
    shown.low = set_values(before, block).toStdString();
}

ProposedChange ShownProposal::change_of(const std::string& uid) const
{
    const auto found = changes_.find(uid);
    return found == changes_.end() ? ProposedChange() : found->second;
}

}
