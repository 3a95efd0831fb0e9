#pragma once

#include "editor/ui/assistant/action_block_widget.h"
#include "editor/ui/assistant/block_editor.h"

namespace tarvik::editor {

// What a proposal does to one block.
struct ProposedChange
{
    DiffState state = DiffState::UNCHANGED;
    QString old_text; // the description that gives way to another
};

// What a proposal would make of a scenario, as cards show it.
class ShownProposal
{
public:
    ShownProposal(const OperationsPreview& preview, const Block& root, const CardsLook& look,
                  const Descriptions& before_edits);

    const std::vector<BlockPtr>& blocks() const { return root_->children(); }
    const CardsLook& look() const { return look_; } // with all changes unfolded
    ProposedChange change_of(const std::string& uid) const;
    const std::string& first_change() const { return first_change_; } // from the top; empty for none

private:
    void mark(Block& block, DiffState state);
    void describe(const Block& block, const Block* before, const Descriptions& proposed);

    BlockPtr root_;
    CardsLook look_;
    std::map<std::string, ProposedChange> changes_;
    std::string first_change_;
};

}
