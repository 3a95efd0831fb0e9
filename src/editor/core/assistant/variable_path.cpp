/*
 * Builds the expression that reaches a place inside a variable. steps_of breaks the path into
 * plain steps, and variable_path appends them one by one as an index, a key or an attribute. While
 * a value is at hand, it is followed step by step to choose between key and attribute; after that
 * the type decides. path_in fetches the value first.
 */
#include "editor/core/assistant/variable_path.h"

#include "editor/core/export/generation_context.h"
#include "editor/core/expression/variable_name.h"
#include "tarvik/base/number_text.h"
#include "tarvik/base/text.h"

namespace tarvik::editor {

namespace {

std::string without_marks(std::string_view part)
{
    // Marks are cut at both ends, not inside: "['total']" gives total, and a part of nothing but
    // marks gives an empty text.
    constexpr std::string_view MARKS = "[]'\" ";
    const auto first = part.find_first_not_of(MARKS);
    return first == part.npos ? ""
                              : std::string(part.substr(first, part.find_last_not_of(MARKS) + 1 - first));
}

std::vector<std::string> steps_of(const std::string& name, std::string path)
{
    if (path == name)
        return {};
    // The name may be repeated at the start of the path. The dot or bracket is part of the test,
    // so that "invoices" is not cut for "invoice".
    if (path.starts_with(name + ".") || path.starts_with(name + "["))
        path.erase(0, name.size());
    std::vector<std::string> steps;
    // A dot before each bracket lets one split serve both notations: "items[0].total" becomes
    // "items.[0].total" and then items, 0, total.
    for (const std::string& part : split(replace_all(std::move(path), "[", ".["), "."))
        if (std::string step = without_marks(part); !step.empty())
            steps.push_back(std::move(step));
    return steps;
}

}

std::string variable_path(const std::string& name, const std::string& path, std::string type,
                          std::optional<PyRef> value)
{
    std::string expression = name;
    for (const std::string& step : steps_of(name, path)) {
        // A step with a leading minus is not taken for an index and is written as a key.
        const auto number = step.starts_with('-') ? std::nullopt : number_from<std::int64_t>(step);
        bool has_keys = type.empty() || type == "list" || type == "dict";
        if (value && !value->is_none()) {
            const PyRef found =
                PyRef::imported("tarvik_editor.assistant", "inside").call({*value, Value(step)});
            // The helper returns a pair: whether the value has keys, and what lies at this step.
            // If that is None, the next step goes by the type set here, with a key after "" and an
            // attribute after "object".
            has_keys = found[Value(0)].truth();
            type = has_keys ? "" : "object"; // for what lies deeper, where nothing is known any more
            value = found[Value(1)];
        }
        if (number)
            expression += "[" + std::to_string(*number) + "]";
        else if (has_keys || !is_variable_name(QString::fromStdString(step)))
            expression += "[" + python_literal(step) + "]";
        else
            expression += "." + step;
    }
    return expression;
}

std::string path_in(const PyRef& variables, const std::string& name, const std::string& path,
                    const std::string& type)
{
    // Without a path the expression is the bare name, so the value need not be fetched.
    if (path.empty() || variables.is_none())
        return variable_path(name, path, type);
    return variable_path(name, path, type, variables.attribute("get").call({Value(name)}));
}

}
