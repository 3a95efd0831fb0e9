/*
 * Defines the kinds of value that are picked from enumerations and hands each out as a reference
 * to a static object built on first use. Members of the runtime are stored by name and become a
 * dotted path in scripts, while the editor's own are stored by value and pass through as they are.
 * chosen_keys and seen_filter turn such values into what actions work with.
 */
#include "editor/core/values/choices.h"

#include "editor/core/keys/key_texts.h"
#include "editor/core/log/editor_log.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/text.h"
#include "tarvik/constants/ui.h"
#include "tarvik/search/positional.h"

namespace tarvik::editor::values {

namespace {

// `tarvik.find_method.EQUAL.EXCLUSIVE`: members that scripts name one after the other.
class RuntimeMembersType : public MembersType
{
public:
    // Files hold the names as a list, as one text with "|" between them, or as the only name.
    enum class Form
    {
        list,
        joined,
        single,
    };

    RuntimeMembersType(std::string module, std::string name, std::string path, const EnumType& members,
                       Form form)
        : MembersType(std::move(module), std::move(name), members), path_(std::move(path)), form_(form)
    {
    }

    Value content(const EnumType::Member& member) const override
    {
        // For a member EQUAL the list form gives ["EQUAL"], which can be joined with other lists,
        // and the two text forms give "EQUAL".
        return form_ == Form::list ? Value(ValueList{member.name}) : Value(member.name);
    }
    bool accepts(const Value& content) const override
    {
        return content.is_null() || std::ranges::all_of(names(content), [&](const std::string& name) {
                   return members().with_name(name) != nullptr;
               });
    }
    std::string text(const ParameterValue& value) const override
    {
        // EQUAL and EXCLUSIVE read "EQUAL + EXCLUSIVE" in the list form and "EQUAL|EXCLUSIVE"
        // otherwise.
        return value.is_null() ? "None" : join(names(value.value()), form_ == Form::list ? " + " : "|");
    }
    Term term(const ParameterValue& value) const override
    {
        // The names follow the path in the order in which they are stored, so that order shows in
        // scripts.
        return value.is_null() ? Term(nullptr) : runtime(path_ + "." + join(names(value.value()), "."));
    }

protected:
    std::vector<std::string> names(const Value& content) const
    {
        // Content or items of the wrong kind become an empty name instead of an error, so accepts
        // can look them up like other names.
        if (form_ != Form::list)
            return content.is_text() ? split(content.as_text(), "|") : std::vector<std::string>{""};
        std::vector<std::string> names;
        if (content.is_list())
            for (const Value& name : content.as_list())
                names.push_back(name.is_text() ? name.as_text() : std::string());
        return names;
    }

private:
    const std::string path_;
    const Form form_;
};

class KeysType final : public RuntimeMembersType
{
public:
    KeysType() : RuntimeMembersType("tarvik_common", "BaseKeyValue", "key", enum_type(BaseKey{}), Form::list)
    {
    }

    // Differs from its base just in the text: the names go through a KeyChain first, and null
    // arrives as an empty optional.
    std::string text(const ParameterValue& value) const override { return get_key_text(chosen_keys(value)); }
};

class ChoiceType final : public MembersType
{
public:
    explicit ChoiceType(const EnumType& members) : MembersType("enum", members.name + "Value", members) {}

    Value content(const EnumType::Member& member) const override { return member.value; }
    bool accepts(const Value& content) const override
    {
        // Looks up by value and not by name: for GetCommandResult "regex" fits, "REGEX" does not.
        return content.is_null() || members().with_value(content) != nullptr;
    }
    std::string text(const ParameterValue& value) const override { return printed(value.value()); }
    Term term(const ParameterValue& value) const override { return value.value(); }
    ParameterValue read(const Value& stored, const StoredReader& reader) const override
    {
        // One class serves several enumerations, so the address of the members tells which one
        // this is. The test has to come before the ordinary read, because "all" is no longer among
        // the values.
        if (&members() == &enum_type(GetCommandResult{}) && stored["value"] == Value("all")) {
            get_editor_logger("serialization")
                .warning("Option 'GetCommandResult.ALL' no longer available. Using fallback value "
                         "'GetCommandResult.TEXT'.");
            return ParameterValue(*this, enum_value(GetCommandResult::TEXT));
        }
        return ValueType::read(stored, reader);
    }
};

}

const ValueType& find_method()
{
    static const RuntimeMembersType type("tarvik_common", "FindMethodValue", "find_method",
                                         flag_type(FindMethod{}), RuntimeMembersType::Form::list);
    return type;
}

const ValueType& keys()
{
    static const KeysType type;
    return type;
}

const ValueType& table_anchor()
{
    static const RuntimeMembersType type("tarvik_common", "TableAnchorValue", "table_anchor",
                                         flag_type(TableAnchor{}), RuntimeMembersType::Form::joined);
    return type;
}

const ValueType& scroll_option()
{
    static const RuntimeMembersType type("tarvik_common", "ScrollOptionValue", "scroll_option",
                                         enum_type(ScrollOption{}), RuntimeMembersType::Form::single);
    return type;
}

const ValueType& choice(const EnumType& members)
{
    // Each type keeps a reference to its EnumType, which is why the search below can compare
    // addresses.
    static const ChoiceType types[]{
        ChoiceType(enum_type(ScrollDirection{})),  ChoiceType(enum_type(GetCommandResult{})),
        ChoiceType(enum_type(CsvCommandResult{})), ChoiceType(enum_type(NotificationType{})),
        ChoiceType(enum_type(EmailSeenStatus{})),  ChoiceType(enum_type(ReportLanguage{})),
    };
    // The result of the search is used without a check, so a new enumeration must be added to the
    // array before anyone asks for its choice.
    return *std::ranges::find(types, &members, [](const ChoiceType& type) { return &type.members(); });
}

}

namespace tarvik::editor {

std::optional<KeyChain> chosen_keys(const ParameterValue& value)
{
    // Null has to leave here, before the content is taken as a list of names.
    if (value.is_null())
        return {};
    std::vector<std::string> names;
    for (const Value& name : value.value().as_list())
        names.push_back(name.as_text());
    return KeyChain::from_names(names);
}

Term seen_filter(const ParameterValue& seen_status)
{
    // UNSET gives null, SEEN gives true and UNSEEN gives false.
    const auto status = chosen<EmailSeenStatus>(seen_status);
    return status == EmailSeenStatus::UNSET ? Value() : Value(status == EmailSeenStatus::SEEN);
}

}
