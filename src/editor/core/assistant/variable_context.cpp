/*
 * Prepares variables for the AI service and puts the paths in its answer into the form of
 * expressions. convert_variables asks a Python function for the variables to be shared and copies
 * them into records. translate_paths collects the names of the variables and then sends each
 * action and reference of the answer through a PathTranslator, which changes the arguments in
 * place with the help of path_in.
 */
#include "editor/core/assistant/variable_context.h"

#include "editor/core/assistant/variable_path.h"

namespace tarvik::editor {

namespace {

class PathTranslator
{
public:
    explicit PathTranslator(const PyRef& variables) : variables_(variables) {}

    void translate(cloud::Argument& argument)
    {
        if (argument.data_type == "VariableReference")
            translate_reference(argument.kwargs);
        for (cloud::ArgumentValue& value : argument.args)
            translate_value(value);
        for (auto& [name, value] : argument.kwargs)
            translate_value(value);
    }

private:
    // Either of the two variants of arguments.
    void translate_value(auto& value)
    {
        // The name takes in the whole path, so the path has to go, or it would be applied twice.
        // "invoice" with the path "total" becomes one name such as invoice.total.
        if (auto* variable = std::get_if<cloud::VarReference>(&value)) {
            variable->name = path_in(variables_, variable->name, variable->path.value_or(""));
            variable->path.reset();
        }
        // Nesting goes one level deep: entries and items are of the simple kind, for which this
        // branch is not compiled, so the recursion ends there.
        if constexpr (std::same_as<std::remove_cvref_t<decltype(value)>, cloud::ArgumentValue>) {
            if (auto* entries = std::get_if<Mapping<cloud::SimpleArgumentValue>>(&value))
                for (auto& [name, entry] : *entries)
                    translate_value(entry);
            if (auto* items = std::get_if<std::vector<cloud::SimpleArgumentValue>>(&value))
                for (cloud::SimpleArgumentValue& item : *items)
                    translate_value(item);
        }
    }

    void translate_reference(Mapping<cloud::ArgumentValue>& fields)
    {
        // A field that is absent or holds something other than text counts as empty.
        const auto text = [&](const char* name) {
            auto* field = fields.find(name);
            auto* text = field ? std::get_if<std::string>(field) : nullptr;
            return text ? *text : std::string();
        };
        // Without a name there is nothing to translate, and the fields stay untouched, the path
        // included.
        if (std::string name = text("variable_name"); !name.empty()) {
            fields["variable_name"] = path_in(variables_, name, text("path"), text("data_type"));
            fields.erase("path");
        }
    }

    // Only a reference, so the variables have to outlive the translator.
    const PyRef& variables_;
};

}

Mapping<cloud::Variable> convert_variables(const PyRef& variables, VaultEntries entries)
{
    Mapping<cloud::Variable> converted;
    const Value shared = PyRef::imported("tarvik_editor.assistant", "shared_variables")
                             .call({variables, Value(entries == VaultEntries::BY_NAME)})
                             .value();
    for (const Value& entry : shared.as_list()) {
        const ValueList& parts = entry.as_list();
        // Each entry is read by position: name, value, type. Should a name come twice, the later
        // entry overwrites the earlier one.
        cloud::Variable& variable = converted[parts[0].as_text()];
        variable.value = parts[1];
        variable.data_type = parts[2].as_text();
    }
    return converted;
}

void translate_paths(ActionOperationsResponse& answer, const PyRef& variables)
{
    // None cannot be iterated. The paths are still translated in that case, by the names of types
    // instead of values.
    if (!variables.is_none()) {
        PyIteration names(variables);
        for (PyRef name; names.next(name);)
            answer.variables.insert(name.text());
    }
    PathTranslator translator(variables);
    for (cloud::ActionOperationItem& operation : answer.operations) {
        for (cloud::Action& action : operation.actions)
            translator.translate(action);
        for (auto& [name, argument] : operation.references)
            translator.translate(argument);
    }
}

}
