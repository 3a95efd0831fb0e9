/*
 * Turns a name and its arguments, which arrive as plain data, into a value that a parameter can
 * hold. build_value looks the name up in two tables that are built once: types with fields, filled
 * argument by argument in build_fields, and types made of a single content, which content_of
 * picks. In both cases fit decides whether the data suits the type, and typed wraps the result so
 * that it travels as a Value until typed_in takes it out again. Names in neither table end as null
 * or text.
 */
#include "editor/core/assistant/typed_value.h"

#include "editor/core/assistant/fit.h"
#include "editor/core/values/choices.h"
#include "editor/core/values/data.h"
#include "editor/core/values/email_client.h"
#include "editor/core/values/options.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/search_object.h"
#include "editor/core/values/tables.h"
#include "tarvik/actions/arguments.h"

#include <fmt/format.h>

#include <map>

namespace tarvik::editor {

namespace {

// Each pair in arguments holds the name that a caller uses and then the field it fills. The order
// of the pairs matters too, since arguments without a name are matched by position.
struct Buildable
{
    const ValueType* type;
    SearchArguments arguments;
};

SearchArguments same_names(const ValueType& type)
{
    SearchArguments fields;
    for (const Parameter& field : type.fields())
        fields.emplace_back(field.name, field.name);
    return fields;
}

// clang-format off
std::map<std::string, Buildable> buildables()
{
    std::map<std::string, Buildable> all;
    for (const char* name : {"Text", "RegexText", "Button", "Input", "TextArea", "CheckBox", "Icon", "Toggle", "RadioButton",
                             "Above", "Below", "OnTheLeft", "OnTheRight", "CustomBox"})
        all.emplace(name, Buildable{&values::search_object(name), search_arguments(name)});
    // A further name for the same field. Added last, it leaves the positions of the other
    // arguments as they are.
    all.at("RegexText").arguments.emplace_back("label", "text");
    all.emplace("Area", Buildable{&values::search_object("Area"), same_names(values::search_object("Area"))});

    std::vector<const ValueType*> others{
        &values::screen_source(), &values::file_source(), &values::clipboard_source(), &values::variable_source(),
        &values::cloud_delivery(), &values::account_delivery(), &values::windows_run_options()};
    for (const Parameter& client : email_client_parameter({}, {}).choices)
        others.push_back(client.type);
    for (const ValueType* type : others) { // "FileSourceValue", "FileSourceFactory", "FileSource"
        // Cuts five characters off the end without looking at them, so the key of each type listed
        // above has to end in "Value".
        const std::string name = type->key().name.substr(0, type->key().name.size() - std::string_view("Value").size());
        for (const char* ending : {"Value", "Factory", ""})
            all.emplace(name + ending, Buildable{type, same_names(*type)});
    }
    return all;
}

std::map<std::string, const ValueType*> types_with_content()
{
    std::map<std::string, const ValueType*> all{
        {"FindMethod", &values::find_method()}, {"find_method", &values::find_method()},
        {"BaseKey", &values::keys()}, {"key", &values::keys()},
        {"TableAnchor", &values::table_anchor()}, {"table_anchor", &values::table_anchor()},
        {"ScrollOption", &values::scroll_option()}, {"scroll_option", &values::scroll_option()},
        {"VariableDropdownData", &values::assignment()}, {"VariableDropdownDataValue", &values::assignment()},
        {"KeywordValue", &values::text_table()}, {"KeywordValueValue", &values::text_table()},
        {"SearchObjectKeyword", &values::search_table()}, {"SearchObjectKeywordValue", &values::search_table()}};
    for (const ValueType* type : {&values::choice<ScrollDirection>(), &values::choice<GetCommandResult>(),
                                  &values::choice<CsvCommandResult>(), &values::choice<NotificationType>(),
                                  &values::choice<EmailSeenStatus>(), &values::choice<ReportLanguage>()}) {
        // The cast is unchecked: a type added to this list has to be a MembersType.
        const std::string& name = static_cast<const MembersType*>(type)->members().name;
        all.emplace(name, type);
        all.emplace(name + "Value", type);
    }
    return all;
}
// clang-format on

bool is_blank(const Value& value)
{
    // A typed value counts as content whatever it holds; for plain data its truth decides.
    return !typed_in(value) && !value.truth();
}

// The data that a value without fields is made of.
Value content_of(const ValueType& type, const ValueList& args, const ValueMap& kwargs)
{
    // The first of these names that is present wins, even over arguments without a name.
    for (const char* name : {"value", "rows", "args"})
        if (const Value* content = kwargs.find(name))
            return *content;
    // Other types are made of one piece of data, so arguments after the first are dropped, and
    // none at all gives an empty Value.
    if (&type != &values::assignment())
        return args.empty() ? Value() : args.front();
    ValueMap assignment = kwargs;
    // Arguments without a name become the two parts by position: "total", "1 + 2" gives the name
    // total and the expression 1 + 2. Further ones are ignored.
    for (std::size_t i = 0; i < std::min<std::size_t>(args.size(), 2); ++i)
        assignment.set(i == 0 ? "name" : "expression", args[i]);
    return assignment;
}

Value build_fields(const Buildable& buildable, const ValueList& args, const ValueMap& kwargs)
{
    // Begins with the defaults of the type, which stay wherever no fitting argument arrives.
    ParameterValue value(*buildable.type);
    const auto set = [&](const std::string& field, const Value& argument) {
        const Parameter* parameter = buildable.type->fields().find(field);
        // An unknown field or an argument that does not fit is passed over, so one bad argument
        // does not spoil the others.
        if (auto fitting = parameter ? fit(argument, *parameter) : std::nullopt)
            value.fields().set(field, *std::move(fitting));
    };
    // Arguments beyond the known positions are ignored.
    for (std::size_t i = 0; i < std::min(args.size(), buildable.arguments.size()); ++i)
        set(buildable.arguments[i].second, args[i]);
    // Named arguments are set after those matched by position. A name without a pair is tried as
    // the name of a field.
    for (const auto& [name, argument] : kwargs) {
        auto known =
            std::ranges::find(buildable.arguments, name.as_text(), &SearchArguments::value_type::first);
        set(known == buildable.arguments.end() ? name.as_text() : known->second, argument);
    }
    // What a variable holds is seldom written just as the screen shows it.
    if (buildable.type->fields().find("strict") && values::is_variable(value["text"]))
        value.fields().set("strict", ParameterValue(*buildable.type)["strict"]);
    return typed(std::move(value));
}

}

Value typed(ParameterValue value)
{
    // The shared pointer keeps the object alive and const, the type's identity goes along with it,
    // and the function gives its text wherever the value has to be printed.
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
    static const auto CONTENTS = types_with_content();
    // Also true without arguments, as all_of holds for an empty range.
    const bool is_empty =
        std::ranges::all_of(args, is_blank) &&
        std::ranges::all_of(kwargs, [](const ValueEntry& entry) { return is_blank(entry.second); });
    // A "Text" with a regex that is not blank is built as "RegexText". For label "a.*" and regex
    // true, the flag is dropped below and the label remains as the pattern.
    const bool is_pattern = type == "Text" && kwargs.find("regex") && !is_blank(*kwargs.find("regex"));
    if (auto known = BUILDABLE.find(is_pattern ? "RegexText" : type); known != BUILDABLE.end()) {
        ValueMap arguments = kwargs;
        if (is_pattern && !kwargs.find("regex")->is_text()) // it only says that the label is a pattern
            arguments.erase("regex");
        return build_fields(known->second, args, arguments);
    }
    if (auto known = CONTENTS.find(type); known != CONTENTS.end()) {
        // Content that does not fit gives an empty Value instead of a text.
        auto value = fit(content_of(*known->second, args, kwargs), {.type = known->second});
        return value ? typed(*std::move(value)) : Value();
    }
    if (type == "Image" && is_empty)
        return nullptr;
    // A bare name stays as it is: "Pen" without arguments gives the text "Pen", with no brackets.
    if (args.empty() && kwargs.empty())
        return type;
    return fmt::format("{}(args={}, kwargs={})", type, printed(Value(args)), printed(Value(kwargs)));
}

}
