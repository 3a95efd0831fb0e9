#pragma once

#include "editor/core/assistant/description.h"
#include "editor/core/block/block.h"
#include "tarvik/cloud/actions.h"

#include <map>
#include <set>
#include <string>

// What travels between the AI service and the blocks of a scenario.
namespace tarvik::editor {

using Descriptions = std::map<std::string, ActionDescription>; // by the ids of blocks

inline ActionDescription description_in(const Descriptions& descriptions, const std::string& id)
{
    const auto found = descriptions.find(id);
    return found == descriptions.end() ? ActionDescription() : found->second;
}

// The service knows blocks by their numbers in an outline. Here are the ids of these blocks: {"7", "k3J..."}.
using PositionalIds = std::map<std::string, std::string>;

// What the service proposes. Nothing of it is run or changes a block before `apply_operations`.
//
// An action's id is that of a block that stands, or new. "id:" and ":id" ask for a new block behind and
// before the one with that id. Its parent is empty, "root", an id, or "id:if" and "id:else" for a condition's
// branch.
struct ActionOperationsResponse : cloud::ActionOperationsResponse
{
    std::set<std::string> variables; // that there were when the service was asked
};

// What became of such a proposal.
struct OperationResult
{
    std::vector<BlockPtr> created; // each with the blocks inside it
    std::vector<BlockPtr> updated; // those that changed; one of another class took over the id
    std::vector<BlockPtr> deleted; // each with the blocks inside it
    std::vector<std::string> unknown_reasoning;
    std::vector<std::string> warnings; // for the user: what was left out, and why
    Descriptions descriptions;         // new ones, by the ids of the blocks
};

}
