/*
 * Turns the arguments of an answer into values for the editor. `list` and `map` are the entrances;
 * from there the overloads of `value` call each other down through nested lists, maps and
 * variants. A reference leads to `build`, which makes a value from its type name and its own
 * arguments, and so may come back to `value`. The references being followed and the number left
 * are kept in the object, so they bound this recursion.
 */
#include "editor/core/assistant/reply_values.h"

#include "editor/core/assistant/fit.h"
#include "editor/core/assistant/typed_value.h"
#include "editor/core/assistant/variable_path.h"
#include "editor/core/values/primitive.h"

#include <algorithm>

namespace tarvik::editor {

namespace {

constexpr std::size_t MOST_LEVELS = 20; // of references that name each other

// "int" with one plain argument is a number; "list" with some is a list.
const ValueType* simple_type(const std::string& name)
{
    static const std::map<std::string, const ValueType*> types{{"str", &values::text()},
                                                               {"string", &values::text()},
                                                               {"int", &values::integer()},
                                                               {"float", &values::real()},
                                                               {"bool", &values::boolean()}};
    auto found = types.find(name);
    return found == types.end() ? nullptr : found->second;
}

// A value that is already typed, or that doesn't fit the type, is returned unchanged.
Value cast(const Value& value, const ValueType& type)
{
    auto fitting = typed_in(value) ? std::nullopt : fit(value, {.type = &type});
    return fitting ? fitting->value() : value;
}

// The name is sought in "variable_name", then in "name", then in the first plain argument. A typed
// value found there is taken whole, without regard to path or data type. If no path can be made,
// the result is null.
Value variable_of(const ValueMap& fields, const ValueList& args)
{
    const Value& name = fields.contains("variable_name") ? *fields.find("variable_name")
                        : fields.contains("name")        ? *fields.find("name")
                        : args.empty()                   ? Value()
                                                         : args.front();
    if (typed_in(name))
        return name;
    const auto text = [](const Value* field) {
        return field && field->is_text() ? field->as_text() : std::string();
    };
    const std::string expression =
        variable_path(text(&name), text(fields.find("path")), text(fields.find("data_type")));
    return expression.empty() ? Value() : typed(values::variable(expression));
}

}

// The alternative that the variant holds selects the overload, which may again be one for a list,
// a map or a reference.
template <class... Kinds>
Value ReplyValues::value(const std::variant<Kinds...>& argument)
{
    return std::visit([this](const auto& content) { return value(content); }, argument);
}

template <class T>
Value ReplyValues::value(const Mapping<T>& entries)
{
    ValueMap values;
    for (const auto& [name, entry] : entries)
        values.set(name, value(entry));
    return values;
}

template <class T>
Value ReplyValues::value(const std::vector<T>& items)
{
    ValueList values;
    for (const T& item : items)
        values.push_back(value(item));
    return values;
}

// Unknown references become null, as do those beyond the limits. The limit on levels isn't enough:
// if each of 20 references named the next one twice, about a million would have to be followed.
// `left_` is never reset, so it counts for all calls on one object.
Value ReplyValues::value(const cloud::Ref& reference)
{
    const cloud::Argument* argument = references_.find(reference.ref);
    if (!argument || left_-- <= 0 || followed_.size() >= MOST_LEVELS ||
        std::ranges::find(followed_, reference.ref) != followed_.end())
        return {};
    // Holds just the references that are being built now. Because they are removed afterwards, the
    // same one may stand twice side by side; only inside itself does it become null.
    followed_.push_back(reference.ref);
    Value built = build(*argument);
    followed_.pop_back();
    return built;
}

Value ReplyValues::value(const cloud::VarReference& variable)
{
    return variable_of({{"name", variable.name}, {"path", variable.path.value_or("")}}, {});
}

Value ReplyValues::build(const cloud::Argument& argument)
{
    ValueList args = list(argument.args);
    const ValueMap kwargs = map(argument.kwargs);
    // "list[str]" counts as "list" here, while `build_value` below still gets the full name.
    const std::string type = argument.data_type.substr(0, argument.data_type.find('['));
    if (type == "VariableReference")
        return variable_of(kwargs, args);

    const Value* named = kwargs.size() == 1 ? kwargs.find("value") : nullptr;
    if (const ValueType* simple = simple_type(type)) {
        // Either a single plain argument or a lone "value" will do. Both together, several plain
        // arguments or a null are left to `build_value`.
        const Value* only = args.size() == 1 && kwargs.empty() ? &args.front()
                            : args.empty()                     ? named
                                                               : nullptr;
        if (only && !only->is_null())
            return cast(*only, *simple);
    }
    if (type == "list" || type == "tuple" || type == "dict") {
        // "value" stands for the whole collection and takes precedence. Otherwise a dict is made
        // of the named arguments, a list or tuple of the plain ones.
        if (const Value* whole = kwargs.find("value"))
            return *whole;
        return type == "dict" ? Value(kwargs) : Value(std::move(args));
    }
    return build_value(argument.data_type, args, kwargs);
}

ValueList ReplyValues::list(const std::vector<cloud::ArgumentValue>& arguments)
{
    return value(arguments).as_list();
}

ValueMap ReplyValues::map(const Mapping<cloud::ArgumentValue>& arguments)
{
    return value(arguments).as_map();
}

}
