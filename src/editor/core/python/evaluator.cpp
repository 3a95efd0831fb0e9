/*
 * Hands expressions and values to functions written in Python and turns their answers into C++
 * results. Previews and texts run through `in_time` under a limit, while `evaluate` has none and
 * runs on the caller's thread.
 */
#include "editor/core/python/evaluator.h"

#include "editor/core/python/interpreter.h"

namespace tarvik::editor {

using namespace std::chrono_literals;

namespace {

PyRef function(const char* name) // the first import takes longer than any expression may
{
    return PyRef::imported("tarvik_editor.preview", name);
}

}

PyRef evaluate(const std::string& expression, const PyRef& variables)
{
    return PyRef::imported("tarvik_editor.sandbox", "evaluate").call({Value(expression), variables});
}

ExpressionPreview preview(const std::string& expression, const PyRef& variables)
{
    const PyRef ask = function("preview");
    ExpressionPreview preview;
    try {
        in_time(300ms, [&] {
            const PyRef found = ask.call({Value(expression), variables});
            // Holds the value or is empty, because the value itself may be None, 0 or false.
            const PyRef values = found[Value(0)];
            if (values.truth())
                preview.value = values[Value(0)];
            preview.error = found[Value(1)].text();
            preview.is_secret = found[Value(2)].truth();
        });
    } catch (const std::exception& error) {
        // Starts afresh, as `value` may be set already when a later step fails or runs out of
        // time.
        preview = {.error = error.what()};
    }
    return preview;
}

std::string short_text(const PyRef& value)
{
    const PyRef ask = function("short_text");
    std::string text;
    in_time(1s, [&] { text = ask.call({value}).text(); });
    return text;
}

std::string full_text(const PyRef& value)
{
    const PyRef ask = function("full_text");
    std::string text;
    in_time(10s, [&] { text = ask.call({value}).text(); });
    return text;
}

}
