#include "editor/core/assistant/conversion.h"

#include "editor/core/assistant/fit.h"
#include "editor/core/assistant/reply_values.h"
#include "editor/core/assistant/seen.h"
#include "editor/core/block/lost_block.h"
#include "editor/core/texts/translation.h"
#include "editor/core/values/primitive.h"
#include "editor/core/vault/vault_manager.h"
#include "tarvik/base/number_text.h"
#include "tarvik/base/text.h"

#include <fmt/format.h>

namespace tarvik::editor {

namespace {

// Names of the service that are not the editor's.
const std::map<std::string, std::string> CLASSES{{"GoToUrl", "GoToUrlAction"},
                                                 {"SectionAction", "Section"},
                                                 {"SendNotificationAction", "NotifierMessageAction"},
                                                 {"RDPOpenURL", "RDPOpenUrl"},
                                                 {"MouseDoubleClick", "DoubleClick"}};
const std::map<std::pair<std::string, std::string>, std::string> PARAMETERS{
    {{"TypeText", "text_to_type"}, "text"},
    {{"Section", "section_name"}, "title"},
    {{"NotifierMessageAction", "notification_type"}, "msg_type"},
    {{"SendEmail", "expression"}, "message"}};

// A block that fills itself from a file would read it before the user has accepted anything, and the branches
// of a condition come with it.
bool may_be_made(const BlockType& type)
{
    return !type.is_abstract && type.include_in_serialization && type.stores_children && type.is_editable &&
           &type != &lost_block();
}

// Of classes with the same name, the first one that a menu offers.
std::map<std::string, const BlockType*> block_types_by_name()
{
    std::vector<const BlockType*> types = block_types();
    std::ranges::sort(types, {}, [](const BlockType* type) { return type->key; });
    std::map<std::string, const BlockType*> names;
    for (const BlockType* type : types)
        if (may_be_made(*type)) {
            const BlockType*& named = names[type->key.name];
            if (!named || named->menu_target == ActionMenuTarget::DISABLED)
                named = type;
        }
    return names;
}

// By the names of the parameters.
ValueMap named_arguments(const cloud::Action& action, const BlockType& type, ReplyValues& values)
{
    ValueMap named;
    const ValueList args = values.list(action.args);
    auto argument = args.begin();
    for (const Parameter& parameter : type.parameters)
        if (parameter.group != ACTION_STATE && parameter.group != ADVANCED_OPTIONS && argument != args.end())
            named.set(parameter.name, *argument++);
    for (const auto& [name, value] : values.map(action.kwargs)) {
        auto renamed = PARAMETERS.find({type.key.name, name.as_text()});
        named.set(renamed != PARAMETERS.end()        ? Value(renamed->second)
                  : name == Value("return_variable") ? Value("variable_name")
                                                     : name,
                  value);
    }
    return named;
}

// The service writes keys in many ways: key="ctrl+c", key_1="ctrl" with key_2="c", modifiers=["ctrl"] with
// key="c", shortcut="ctrl+c".
void gather_keys(ValueMap& arguments, const BlockType& type)
{
    std::map<std::int64_t, Value> numbered;
    ValueList others;
    for (const auto& [name, value] : ValueMap(arguments)) {
        const std::string& text = name.as_text();
        if (text.starts_with("wait_") && !arguments.contains("wait"))
            arguments.set("wait", value);
        auto number = text.starts_with("key_") ? number_from<std::int64_t>(text.substr(4)) : std::nullopt;
        if (number)
            numbered[*number] = value;
        else if (!type.parameters.find(text) && value.is_text())
            others.push_back(value);
    }
    ValueList keys;
    for (const auto& [number, value] : numbered)
        keys.push_back(value);
    if (numbered.empty())
        for (const char* name : {"modifiers", "key"})
            if (const Value* value = arguments.find(name); value && !value->is_null())
                keys.push_back(*value);
    if (keys.empty() && type.key.name == "KeyShortcut") // other texts of TypeText are to be typed
        keys = std::move(others);
    if (!keys.empty())
        arguments.set("key", std::move(keys));
}

// The service repeats as texts what it read of values of other kinds.
bool repeats(const ParameterValue& value, const ParameterValue& known)
{
    return (&value.type() == &known.type() || &value.type() == &values::text()) && seen(value) == seen(known);
}

// Puts back what the service only repeats. False where "********" stands for a text that nobody knows.
bool put_back(ParameterValue& value, const ParameterValue* known)
{
    if (known && repeats(value, *known)) {
        value = *known;
        return true;
    }
    if (&value.type() == &values::text() && value.content() == Value(HIDDEN)) {
        value = ParameterValue(values::text());
        return false;
    }
    bool is_whole = true;
    const bool is_same = known && &known->type() == &value.type();
    for (const Parameter& field : value.type().fields())
        is_whole &= put_back(*value.fields().find(field.name), is_same ? &(*known)[field.name] : nullptr);
    return is_whole;
}

bool may_hold(const Parameter& parameter, const ParameterValue& value)
{
    const auto is_its_type = [&](const Parameter& choice) { return choice.type == &value.type(); };
    const auto may_be_secret = [](const Parameter& choice) { return choice.hints.contains("can_be_secret"); };
    if (values::is_variable(value))
        return parameter.variable;
    if (&value.type() == &values::hidden_text() || &value.type() == &values::vault_entry())
        return may_be_secret(parameter) || std::ranges::any_of(parameter.choices, may_be_secret);
    return is_its_type(parameter) || std::ranges::any_of(parameter.choices, is_its_type);
}

void take(const Parameter& parameter, const Value& argument, const BlockType& type, const Block* known,
          const VariableNames& variables, GivenValues& given, std::vector<std::string>& warnings)
{
    const ParameterValue* old = known ? known->values().find(parameter.name) : nullptr;
    if (old && argument == seen(*old) && (&known->type() == &type || may_hold(parameter, *old)))
        return given.values.set(parameter.name, *old);
    const auto refuse = [&](const QString& reason) {
        given.refused.insert(parameter.name);
        if (!reason.isEmpty())
            warnings.push_back(
                fill(reason, {T("action_name", type.name.c_str()), T("field_name", parameter.label.c_str())})
                    .toStdString());
    };
    auto value = fit(argument, parameter);
    if (!value && !argument.truth()) // the outline shows {} for a value that is not set
        return refuse({});
    if (!value)
        return refuse(
            T("AIAssistant", "{}: what the AI wrote for \"{}\" doesn't fit there and was left out."));
    mend_texts(parameter, argument, *value, variables);
    const bool is_whole = put_back(*value, old);
    if (value->is_set())
        given.values.set(parameter.name, *std::move(value));
    if (!is_whole)
        refuse(T("AIAssistant", "{}: the AI doesn't know the hidden text in \"{}\". Please enter it."));
}

// A block that the user has switched off stays so, unless the service says otherwise.
void keep_state(const BlockType& type, const Block& known, ParameterValues& values)
{
    for (const Parameter& parameter : type.parameters)
        if (parameter.group == ACTION_STATE && !values.find(parameter.name))
            if (const ParameterValue* state = known.values().find(parameter.name))
                values.set(parameter.name, *state);
}

// Blocks for mail take the only account there is.
void choose_mail_account(const BlockType& type, ParameterValues& values)
{
    if (!type.key.module.ends_with(".email_v2") || !type.parameters.find("account") || values.find("account"))
        return;
    auto* vault = dynamic_cast<const VaultManager*>(current_secrets());
    const auto accounts = vault ? vault->get_keys_by_type(EMAIL_ACCOUNT_ENTRY) : std::vector<std::string>();
    if (accounts.size() == 1)
        values.set("account", wrap_value(accounts.front()));
}

}

const BlockType* type_meant_by(const cloud::Action& action, const Block* standing)
{
    static const auto TYPES = block_types_by_name();
    auto renamed = CLASSES.find(action.data_type);
    const std::string& name = renamed == CLASSES.end() ? action.data_type : renamed->second;
    if (standing && standing->type().key.name == name)
        return &standing->type();
    auto found = TYPES.find(name);
    return found == TYPES.end() ? nullptr : found->second;
}

GivenValues given_values(const cloud::Action& action, const Mapping<cloud::Argument>& references,
                         const BlockType& type, const Block* known, const VariableNames& variables,
                         std::vector<std::string>& warnings)
{
    ReplyValues values(references);
    ValueMap arguments = named_arguments(action, type, values);
    if (type.key.name == "KeyShortcut" || type.key.name == "TypeText")
        gather_keys(arguments, type);
    GivenValues given;
    for (const auto& [name, argument] : arguments)
        if (const Parameter* parameter = type.parameters.find(name.as_text()))
            take(*parameter, argument, type, known, variables, given, warnings);
    if (!known)
        choose_mail_account(type, given.values);
    else
        keep_state(type, *known, given.values);
    return given;
}

BlockPtr unknown_action_comment(const cloud::Action& action, const Mapping<cloud::Argument>& references)
{
    ReplyValues values(references);
    std::vector<std::string> arguments;
    for (const Value& value : values.list(action.args))
        arguments.push_back(printed(value));
    Value explanation;
    for (const auto& [name, value] : values.map(action.kwargs))
        if (name == Value("explanation"))
            explanation = value;
        else
            arguments.push_back(name.as_text() + "=" + printed(value));
    std::string text = "Unknown Action: " + action.data_type;
    if (!arguments.empty())
        text += "(" + join(arguments, ", ") + ")";
    if (explanation.truth())
        text += "\nExplanation: " + (explanation.is_text() ? explanation.as_text() : printed(explanation));
    ParameterValues comment;
    comment.set("comment", wrap_value(std::move(text)));
    return Block::create(*type_meant_by({{.data_type = "CommentAction"}}), std::move(comment));
}

}
