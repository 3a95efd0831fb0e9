#pragma once

#include "editor/core/python/reference.h"

#include <optional>
#include <string>

namespace tarvik::editor {

// The value of an expression over the variables. It reaches neither files nor programs; see sandbox.py.
// Throws what went wrong.
PyRef evaluate(const std::string& expression, const PyRef& variables);

// What an expression gives while it is still typed. Where finding out could change something, such as a call
// of `pop`, there is neither value nor error: the expression is taken for valid. What takes longer than a
// moment is an error.
struct ExpressionPreview
{
    std::optional<PyRef> value;
    std::string error;
    bool is_secret = false; // a secret was read for it, so neither may be shown
};
ExpressionPreview preview(const std::string& expression, const PyRef& variables);

// A value as people read it, without the quotes of a text; a secret shows as ********. The first is cut where
// nobody reads on, the second is laid out over several lines.
std::string short_text(const PyRef& value);
std::string full_text(const PyRef& value);

}
