#pragma once

#include "editor/core/assistant/records.h"

#include <set>

namespace tarvik::editor {

// The values that an action of an answer gives to the parameters of a block.
struct ConvertedAction
{
    const BlockType* type = nullptr; // null: no class that the service may make
    ParameterValues values;
    std::set<std::string> refused; // parameters that it names with values that they can't hold
};

// `known` is the block that the action speaks of, if there is one. What the service only repeats of it stays
// as it is, also where the service saw less than stands there: secrets, pictures, expressions.
ConvertedAction convert_action(const cloud::Action& action, const Mapping<cloud::Argument>& references,
                               const Block* known, std::vector<std::string>& warnings);

// Stands for a block of a class that the editor doesn't have, so that the user sees what was meant.
BlockPtr unknown_action_comment(const cloud::Action& action, const Mapping<cloud::Argument>& references);

}
