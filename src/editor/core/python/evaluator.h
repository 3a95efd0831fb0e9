#pragma once

#include "editor/core/python/reference.h"

#include <optional>
#include <string>

namespace tarvik::editor {

// The value of an expression over the variables. It reaches neither files nor programs; see sandbox.py.
// Throws what went wrong.
PyRef evaluate(const std::string& expression, const PyRef& variables);

// What an expression gives while it is still typed. Where finding out could change something, such as a call
// of `pop`, there is neither value nor error: the expression is taken for valid.
struct ExpressionPreview
{
    std::optional<PyRef> value;
    std::string error;
};
ExpressionPreview preview(const std::string& expression, const PyRef& variables);

}
