/*
 * Puts questions about an expression to the Python module tarvik_editor.completion and unpacks the
 * answers into structs. Both public functions wrap their arguments as Python values, go through
 * ask() and read the answer by key, so the keys here must match those that Python gives back.
 */
#include "editor/core/expression/completion.h"

#include "editor/core/python/interpreter.h"

namespace tarvik::editor {

namespace {

Value ask(const char* function, const std::vector<PyRef>& arguments)
{
    Value answer;
    in_time(std::chrono::milliseconds(300),
            [&] { answer = PyRef::imported("tarvik_editor.completion", function).call(arguments).value(); });
    return answer;
}

}

Suggestions suggestions(const std::vector<Token>& before, const PyRef& variables)
{
    // Each token goes over as a list of three in a fixed order, type name, text and position: "$a"
    // alone is IDENTIFIER, $a, 0.
    ValueList tokens;
    for (const Token& token : before)
        tokens.push_back(ValueList{member_name(token.type), token.value.toStdString(), token.pos});
    const Value answer = ask("complete", {Value(tokens), variables});
    Suggestions found{.start = static_cast<int>(answer["start"].as_integer()),
                      .closing = answer["closing"].as_text()};
    for (const auto& [text, type] : answer["items"].as_map())
        found.items.push_back({text.as_text(), type.as_text()});
    return found;
}

std::optional<Signature> signature(const std::string& function)
{
    // An empty map means that there is no signature.
    const Value answer = ask("signature", {Value(function)});
    if (answer.as_map().empty())
        return {};
    Signature found{.name = answer["name"].as_text(), .doc = answer["doc"].as_text()};
    for (const Value& parameter : answer["parameters"].as_list())
        found.parameters.push_back(parameter.as_text());
    return found;
}

}
