#include "editor/core/assistant/typed_value.h"

#include "editor/core/assistant/key_tokens.h"
#include "editor/core/blocks/states.h"
#include "editor/core/values/choices.h"
#include "editor/core/values/email_client.h"
#include "editor/core/values/options.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/search_object.h"
#include "tarvik/actions/arguments.h"
#include "tarvik/base/number_text.h"
#include "tarvik/base/text.h"

#include <fmt/format.h>

#include <map>

namespace tarvik::editor {

namespace {

// Arguments of the runtime's classes, in their order, with the fields that hold them.
using Fields = std::vector<std::pair<std::string, std::string>>;
struct Buildable
{
    const ValueType* type;
    Fields arguments;
};

Fields same_names(const ValueType& type)
{
    Fields fields;
    for (const Parameter& field : type.fields())
        fields.emplace_back(field.name, field.name);
    return fields;
}

// clang-format off
std::map<std::string, Buildable> buildables()
{
    const Fields text{{"label", "text"}, {"find_method", "find_method"}, {"element_index", "element_index"}},
        pattern{{"regex", "text"}, {"element_index", "element_index"}, {"find_method", "find_method"}, {"label", "text"}},
        element{{"label", "text"}, {"find_method", "find_method"}, {"strict", "strict"}, {"element_index", "element_index"}},
        column{{"object_to_find", "query"}, {"reference", "reference"}, {"column_alignment", "alignment"}, {"element_index", "element_index"}},
        row{{"object_to_find", "query"}, {"reference", "reference"}, {"same_row", "alignment"}, {"element_index", "element_index"}},
        box{{"element", "search_object"}, {"x_min_offset", "left_offset"}, {"y_min_offset", "top_offset"},
            {"x_max_offset", "right_offset"}, {"y_max_offset", "bottom_offset"}};
    std::map<std::string, Buildable> all;
    const auto add = [&](std::initializer_list<const char*> names, const Fields& arguments) {
        for (const char* name : names)
            all.emplace(name, Buildable{&values::search_object(name), arguments});
    };
    add({"Text"}, text);
    add({"RegexText"}, pattern);
    add({"Button", "Input", "TextArea", "CheckBox", "Icon", "Toggle", "RadioButton"}, element);
    add({"Above", "Below"}, column);
    add({"OnTheLeft", "OnTheRight"}, row);
    add({"CustomBox"}, box);
    add({"Area"}, same_names(values::search_object("Area")));

    std::vector<const ValueType*> others{
        &values::screen_source(), &values::file_source(), &values::clipboard_source(), &values::variable_source(),
        &values::cloud_delivery(), &values::account_delivery(), &values::windows_run_options()};
    for (const Parameter& client : email_client_parameter({}, {}).choices)
        others.push_back(client.type);
    for (const ValueType* type : others) { // "FileSourceValue", "FileSourceFactory", "FileSource"
        const std::string name = type->key().name.substr(0, type->key().name.size() - std::string_view("Value").size());
        for (const char* ending : {"Value", "Factory", ""})
            all.emplace(name + ending, Buildable{type, same_names(*type)});
    }
    return all;
}

std::map<std::string, const ValueType*> choices()
{
    std::map<std::string, const ValueType*> all{
        {"FindMethod", &values::find_method()}, {"find_method", &values::find_method()},
        {"BaseKey", &values::keys()}, {"key", &values::keys()},
        {"TableAnchor", &values::table_anchor()}, {"table_anchor", &values::table_anchor()},
        {"ScrollOption", &values::scroll_option()}, {"scroll_option", &values::scroll_option()}};
    for (const ValueType* type : {&values::choice<ScrollDirection>(), &values::choice<GetCommandResult>(),
                                  &values::choice<CsvCommandResult>(), &values::choice<NotificationType>(),
                                  &values::choice<EmailSeenStatus>(), &values::choice<ReportLanguage>()}) {
        const std::string& name = static_cast<const MembersType*>(type)->members().name;
        all.emplace(name, type);
        all.emplace(name + "Value", type);
    }
    return all;
}
// clang-format on

bool is_blank(const Value& value)
{
    return !typed_in(value) && !value.truth();
}

Value build_fields(const Buildable& buildable, const ValueList& args, const ValueMap& kwargs)
{
    ParameterValue value(*buildable.type);
    const auto set = [&](const std::string& field, const Value& argument) {
        const Parameter* parameter = buildable.type->fields().find(field);
        if (auto fitting = parameter ? fit(argument, *parameter) : std::nullopt)
            value.fields().set(field, *std::move(fitting));
    };
    for (std::size_t i = 0; i < std::min(args.size(), buildable.arguments.size()); ++i)
        set(buildable.arguments[i].second, args[i]);
    for (const auto& [name, argument] : kwargs) {
        auto known = std::ranges::find(buildable.arguments, name.as_text(), &Fields::value_type::first);
        set(known == buildable.arguments.end() ? name.as_text() : known->second, argument);
    }
    return typed(std::move(value));
}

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

std::optional<Value> as_text(const Value& value)
{
    return value.is_text() ? value : Value(printed(value));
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
        return number ? std::optional<Value>(*number) : std::nullopt;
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

std::optional<Value> as_content(const Value& value, const ValueType& type)
{
    if (&type == &values::text() || &type == &values::text_or_none())
        return as_text(value);
    if (&type == &values::integer())
        return as_integer(value);
    if (&type == &values::real())
        return as_real(value);
    if (&type == &values::boolean())
        return as_boolean(value);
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
    case Kind::list:
        return type.fields().empty() && !dynamic_cast<const MembersType*>(&type) && type.accepts(value);
    default:
        return false;
    }
}

}

Value typed(ParameterValue value)
{
    return Opaque{std::make_shared<const ParameterValue>(std::move(value)), &typeid(ParameterValue),
                  [](const void* object) { return static_cast<const ParameterValue*>(object)->text(); }};
}

const ParameterValue* typed_in(const Value& value)
{
    return object_in<ParameterValue>(value);
}

Value build_value(const std::string& type, const ValueList& args, const ValueMap& kwargs)
{
    static const auto BUILDABLE = buildables();
    static const auto CHOICES = choices();
    const bool is_empty =
        std::ranges::all_of(args, is_blank) &&
        std::ranges::all_of(kwargs, [](const ValueEntry& entry) { return is_blank(entry.second); });
    const bool is_pattern = type == "Text" && kwargs.find("regex") && !is_blank(*kwargs.find("regex"));
    if (auto known = BUILDABLE.find(is_pattern ? "RegexText" : type); known != BUILDABLE.end()) {
        ValueMap arguments = kwargs;
        if (is_pattern && !kwargs.find("regex")->is_text()) // it only says that the label is a pattern
            arguments.erase("regex");
        return build_fields(known->second, args, arguments);
    }
    if (auto known = CHOICES.find(type); known != CHOICES.end()) {
        const Value* named = kwargs.find("value");
        const Value& chosen = named ? *named : args.empty() ? Value() : args.front();
        auto content = as_member(chosen, static_cast<const MembersType&>(*known->second));
        return content ? typed({*known->second, *std::move(content)}) : Value();
    }
    if (type == "Image" && is_empty)
        return nullptr;
    if (args.empty() && kwargs.empty())
        return type;
    return fmt::format("{}(args={}, kwargs={})", type, printed(Value(args)), printed(Value(kwargs)));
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
