#pragma once

#include "editor/core/assistant/records.h"
#include "editor/core/assistant/reply_texts.h"

#include <set>

namespace tarvik::editor {

// The class that an action means; null for one that the service may not make. What stands already may be of
// any.
const BlockType* type_meant_by(const cloud::Action& action, const Block* standing = nullptr);

// The values that an action gives to the parameters of a block.
struct GivenValues
{
    ParameterValues values;
    std::set<std::string> refused; // parameters that it names with values that they can't hold
};

// `known` is the block that the action speaks of, if there is one. What the service only repeats of it stays
// as it is, also where the service saw less than stands there: secrets, pictures, expressions.
GivenValues given_values(const cloud::Action& action, const Mapping<cloud::Argument>& references,
                         const BlockType& type, const Block* known, const VariableNames& variables,
                         std::vector<std::string>& warnings);

// Stands for a block of a class that the editor doesn't have, so that the user sees what was meant.
BlockPtr unknown_action_comment(const cloud::Action& action, const Mapping<cloud::Argument>& references);

}
