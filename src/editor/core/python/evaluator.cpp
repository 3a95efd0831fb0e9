#include "editor/core/python/evaluator.h"

namespace tarvik::editor {

PyRef evaluate(const std::string& expression, const PyRef& variables)
{
    return PyRef::imported("tarvik_editor.sandbox", "evaluate").call({Value(expression), variables});
}

ExpressionPreview preview(const std::string& expression, const PyRef& variables)
{
    try {
        const PyRef found =
            PyRef::imported("tarvik_editor.sandbox", "preview").call({Value(expression), variables});
        return {.value = found.truth() ? std::optional(found[Value(0)]) : std::nullopt};
    } catch (const std::exception& error) {
        return {.error = error.what()};
    }
}

}
