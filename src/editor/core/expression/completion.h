#pragma once

#include "editor/core/expression/tokens.h"
#include "editor/core/python/reference.h"

#include <optional>

namespace tarvik::editor {

struct Suggestion
{
    std::string text; // a whole expression: "$order['items']"
    std::string type; // of its value
};

// What may follow the text before the cursor: variables, or what belongs to the value of the one it ends
// with.
struct Suggestions
{
    std::vector<Suggestion> items;
    int start = 0;       // of what they replace
    std::string closing; // belongs to that too if it stands behind the cursor: "']"
};
Suggestions suggestions(const std::vector<Token>& before, const PyRef& variables);

// Of a function of the modules that expressions may use.
struct Signature
{
    std::string name; // "math.floor"
    std::vector<std::string> parameters;
    std::string doc; // the first line
};
std::optional<Signature> signature(const std::string& function);

}
