#pragma once

#include "editor/core/assistant/records.h"

// How a proposal of the AI service changes a scenario. All of it happens on the thread of the window.
namespace tarvik::editor {

// What can't be carried out is left out and told in the warnings; it never fails.
OperationResult apply_operations(const ActionOperationsResponse& proposal, Block& root);

// A copy of the scenario to which the proposal was applied, so that the user sees what it would do. Blocks
// that stood before keep their ids in it, and those that it deletes still stand there.
struct OperationsPreview
{
    BlockPtr root;
    OperationResult result; // its blocks are those of the copy
};
OperationsPreview preview_operations(const ActionOperationsResponse& proposal, const Block& root);

// How many blocks were created, updated and deleted; without entries for none.
std::map<cloud::ActionsOperation, int> count_operations(const OperationResult& result);

// The service can't name the place before the first block. This puts the first new block there, before the
// one with the id `anchor`; false when there is no new one.
bool reposition_new_actions_before(ActionOperationsResponse& proposal, const std::string& anchor,
                                   const std::vector<std::string>& tree_ids);

// The blocks of an answer that was asked for without a scenario; for each that can't be made, a comment.
std::vector<BlockPtr> new_blocks(const ActionOperationsResponse& proposal);

}
