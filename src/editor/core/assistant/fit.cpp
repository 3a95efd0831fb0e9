#include "editor/core/assistant/fit.h"

#include "editor/core/assistant/key_tokens.h"
#include "editor/core/assistant/typed_value.h"
#include "editor/core/block/states.h"
#include "editor/core/values/choices.h"
#include "editor/core/values/data.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/search_object.h"
#include "editor/core/values/tables.h"
#include "tarvik/base/number_text.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <cmath>

namespace tarvik::editor {

namespace {

// The kinds of values that a parameter holds, the usual one first.
std::vector<const ValueType*> types_of(const Parameter& parameter)
{
    std::vector<const ValueType*> types;
    if (parameter.type)
        types.push_back(parameter.type);
    for (const Parameter& choice : parameter.choices)
        types.push_back(choice.type);
    if (types.empty()) // a wait, which is that of the robot until it is set
        types = {&values::integer(), &values::real()};
    return types;
}

// Of an expression, what scripts have for it.
std::string text_of(const Value& value)
{
    const ParameterValue* typed = typed_in(value);
    const Value& plain = typed && values::is_variable(*typed) ? typed->value() : value;
    return plain.is_text() ? plain.as_text() : printed(plain);
}

std::optional<Value> as_integer(const Value& value)
{
    if (value.is_text())
        if (auto number = number_from<std::int64_t>(trim(value.as_text())))
            return Value(*number);
    constexpr double LIMIT = 9e18;
    if (value.is(Value::Kind::real) && std::abs(value.as_number()) < LIMIT)
        return Value(static_cast<std::int64_t>(value.as_number()));
    return {};
}

std::optional<Value> as_real(const Value& value)
{
    if (value.is_text()) {
        auto number = number_from<double>(trim(value.as_text()));
        return number && std::isfinite(*number) ? std::optional<Value>(*number) : std::nullopt;
    }
    return value.is_number() ? std::optional<Value>(value.as_number()) : std::nullopt;
}

std::optional<Value> as_boolean(const Value& value)
{
    if (!value.is_text())
        return value.is_number() ? std::optional<Value>(value.truth()) : std::nullopt;
    const std::string word = ascii_lower(trim(value.as_text()));
    for (const char* yes : {"true", "1", "yes", "on"})
        if (word == yes)
            return Value(true);
    for (const char* no : {"false", "0", "no", "off", ""})
        if (word == no)
            return Value(false);
    return {};
}

std::optional<Value> as_member(const Value& value, const MembersType& type)
{
    if (&type == &values::keys()) {
        auto keys = extract_keys(value);
        return keys && !keys->empty() ? std::optional<Value>(ValueList(keys->begin(), keys->end()))
                                      : std::nullopt;
    }
    const bool is_stored_form = value.kind() == type.content(type.members().members.front()).kind();
    if (is_stored_form && value.truth() && type.accepts(value))
        return value;
    const Value& only = value.is_list() && value.as_list().size() == 1 ? value.as_list().front() : value;
    if (!only.is_text())
        return {};
    auto* member = type.members().with_name(ascii_upper(only.as_text()));
    if (!member)
        member = type.members().with_value(ascii_lower(only.as_text()));
    return member ? std::optional<Value>(type.content(*member)) : std::nullopt;
}

std::optional<Value> as_assignment(const Value& value)
{
    const Value &name = value["name"], &expression = value["expression"];
    if (!name.truth() || expression.is_null())
        return {};
    return Value(values::new_assignment(text_of(name), text_of(expression)));
}

// Rows that are lists; null for anything else.
const ValueList* rows_in(const Value& value)
{
    return value.is_list() && std::ranges::all_of(value.as_list(), &Value::is_list) ? &value.as_list()
                                                                                    : nullptr;
}

std::optional<Value> as_text_table(const Value& value)
{
    const ValueList* rows = rows_in(value);
    if (!rows)
        return {};
    ValueList table;
    for (const Value& row : *rows) {
        ValueList texts;
        std::ranges::transform(row.as_list(), std::back_inserter(texts), text_of);
        table.push_back(std::move(texts));
    }
    return Value(std::move(table));
}

std::optional<Value> as_search_table(const Value& value)
{
    static const Parameter OBJECT = search_object_parameter({}, {});
    const ValueList* rows = rows_in(value);
    if (!rows)
        return {};
    SearchObjectKeyword table;
    for (const Value& row : *rows) {
        auto object = row.as_list().size() == 2 ? fit(row.as_list()[1], OBJECT) : std::nullopt;
        if (!object)
            return {};
        table.rows.emplace_back(text_of(row.as_list()[0]), *std::move(object));
    }
    return search_table(table);
}

std::optional<Value> as_content(const Value& value, const ValueType& type)
{
    if (&type == &values::text() || &type == &values::text_or_none())
        return text_of(value);
    if (&type == &values::integer())
        return as_integer(value);
    if (&type == &values::real())
        return as_real(value);
    if (&type == &values::boolean())
        return as_boolean(value);
    if (&type == &values::assignment())
        return as_assignment(value);
    if (&type == &values::text_table())
        return as_text_table(value);
    if (&type == &values::search_table())
        return as_search_table(value);
    if (auto* members = dynamic_cast<const MembersType*>(&type))
        return as_member(value, *members);
    return {};
}

// When a block runs: a text, of which few mean something.
std::optional<ParameterValue> enabled_mode(const Value& value)
{
    if (value.is(Value::Kind::boolean))
        return wrap_value(enum_value(value.truth() ? EnableState::ENABLED : EnableState::DISABLED));
    return enum_type(EnableState{}).with_value(value) ? std::optional(wrap_value(value)) : std::nullopt;
}

// Of the exact kind, so that a number stays one where a text would do too.
bool holds_exactly(const ValueType& type, const Value& value)
{
    using Kind = Value::Kind;
    switch (value.kind()) {
    case Kind::text:
        return &type == &values::text() || &type == &values::text_or_none();
    case Kind::integer:
        return &type == &values::integer();
    case Kind::real:
        return &type == &values::real();
    case Kind::boolean:
        return &type == &values::boolean();
    default:
        return false;
    }
}

}

std::optional<ParameterValue> fit(const Value& value, const Parameter& parameter)
{
    const auto types = types_of(parameter);
    if (const ParameterValue* given = typed_in(value)) {
        if (std::ranges::find(types, &given->type()) != types.end())
            return *given;
        if (!values::is_variable(*given))
            return {};
        // Some texts are expressions themselves.
        return parameter.variable ? *given : fit(given->value(), parameter);
    }
    if (value.is_null()) {
        if (!parameter.optional && !(parameter.default_value && parameter.default_value->is_null()))
            return {};
        return parameter.type ? ParameterValue(*parameter.type, nullptr) : ParameterValue();
    }
    if (const Value* widget = parameter.hints.find("widget"); widget && *widget == Value("enabled"))
        return enabled_mode(value);
    for (const ValueType* type : types)
        if (holds_exactly(*type, value))
            return ParameterValue(*type, value);
    for (const ValueType* type : types)
        if (auto content = as_content(value, *type))
            return ParameterValue(*type, *std::move(content));
    return {};
}

}
