#pragma once

#include "editor/core/values/parameter_value.h"

// Values with a fixed set of entries, edited as a whole.
namespace tarvik::editor::values {

// A new variable: "name", the "expression" for it, and in "prompts" how the user described that to the AI.
const ValueType& assignment();
ValueMap new_assignment(std::string name = {}, std::string expression = {});

// What the user asked of the AI: "prompt", the "history" of earlier ones, the blocks before the last answer
// ("original_actions", as files hold them), and the "actions_hash" of that answer.
const ValueType& ai_prompt();
ValueMap new_ai_prompt(std::string prompt = {});

}
