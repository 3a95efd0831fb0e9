#pragma once

#include "editor/core/assistant/records.h"

namespace tarvik::editor {

// An action of an answer with those that name it as their parent.
struct ReplyNode
{
    const cloud::Action* action = nullptr;
    std::string branch; // of its parent: "if", "else" or empty
    std::vector<ReplyNode> children;
};

// A project with more blocks inside each other could not be read again.
inline constexpr int MOST_LEVELS = 50;

// Those at the top name no other action of the answer, but perhaps a block. Every action stands in it once,
// also when some name each other as parents. Those that would stand too deep are at the top again.
std::vector<ReplyNode> build_action_tree(const std::vector<cloud::Action>& actions);

}
