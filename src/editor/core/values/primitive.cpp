#include "editor/core/values/primitive.h"

#include "editor/core/expression/conversion.h"
#include "editor/core/log/editor_log.h"
#include "editor/core/values/secret_store.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/text.h"
#include "tarvik/robot/waiting.h"

namespace tarvik::editor::values {

namespace {

using Kind = Value::Kind;

class PrimitiveType final : public ValueType
{
public:
    PrimitiveType(std::string name, std::initializer_list<Kind> kinds)
        : ValueType("primitive", std::move(name)), kinds_(kinds)
    {
    }

    bool accepts(const Value& content) const override
    {
        return content.is_null() || std::ranges::find(kinds_, content.kind()) != kinds_.end();
    }
    std::string text(const ParameterValue& value) const override
    {
        return value.value().is_text() ? value.value().as_text() : printed(value.value());
    }
    Term term(const ParameterValue& value) const override { return value.value(); }

private:
    const std::vector<Kind> kinds_;
};

constexpr std::string_view HIDDEN = "********";

// The text itself is its content, so that the widget can show it again; files hold its key.
class HiddenTextType final : public ValueType
{
public:
    HiddenTextType() : ValueType("primitive", "SecretStringValue") {}

    bool accepts(const Value& content) const override { return content.is(Kind::secret); }
    std::string text(const ParameterValue&) const override { return std::string(HIDDEN); }
    Term term(const ParameterValue& value) const override { return vault_secret(key_of(value)); }

    ValueMap write(const ParameterValue& value, StoredWriter&) const override
    {
        return value.content() ? ValueMap{{"vault_key", key_of(value)}} : ValueMap();
    }
    ParameterValue read(const Value& stored, const StoredReader&) const override
    {
        if (const Value& text = stored["value"]; text.is_text()) // no vault could take it yet
            return hidden_text(Secret(text.as_text()));
        ParameterValue value(*this);
        if (const Value& key = stored["vault_key"]; key.is_text()) {
            value.set_content(Value(text_in_vault(key.as_text())));
            value.fields().set("vault_key", ParameterValue(values::text(), key));
        }
        return value;
    }

private:
    static std::string key_of(const ParameterValue& value) { return value["vault_key"].value().as_text(); }
    // Projects can be opened while the password store is locked; runs ask it again.
    static Secret text_in_vault(const std::string& key)
    {
        try {
            auto* secrets = current_secrets();
            return (secrets ? secrets->secret(key) : std::nullopt).value_or(Secret(""));
        } catch (const OSError& error) {
            get_editor_logger("vault").warning(std::string("A hidden text can't be read: ") + error.what());
            return Secret("");
        }
    }
};

class VaultEntryType final : public ValueType
{
public:
    VaultEntryType() : ValueType("primitive", "VaultSecretValue") {}

    bool accepts(const Value& content) const override { return content.is_text(); }
    std::string text(const ParameterValue&) const override { return std::string(HIDDEN); }
    Term term(const ParameterValue& value) const override { return vault_secret(value.value().as_text()); }
    ValueMap write(const ParameterValue& value, StoredWriter&) const override
    {
        return {{"value", value.content().value_or(Value())}};
    }
    ParameterValue read(const Value& stored, const StoredReader&) const override
    {
        ParameterValue value(*this);
        if (stored["value"].is_text())
            value.set_content(stored["value"]);
        return value;
    }
};

class ImplicitWaitType final : public ValueType
{
public:
    ImplicitWaitType() : ValueType("tarvik_common", "ImplicitWaitValue") {}

    bool accepts(const Value&) const override { return true; }
    std::string text(const ParameterValue&) const override { return "IMPLICIT_WAIT"; }
    Term term(const ParameterValue&) const override
    {
        return imported("tarvik.core.actions.base", "IMPLICIT_WAIT");
    }
    ValueMap write(const ParameterValue&, StoredWriter&) const override { return {}; }
    ParameterValue read(const Value&, const StoredReader&) const override { return ParameterValue(*this); }
};

class VariableType final : public ValueType
{
public:
    VariableType() : ValueType("variable", "VariableValue") {}

    bool accepts(const Value& content) const override { return content.is_text(); }
    std::string text(const ParameterValue& value) const override
    {
        return to_display(QString::fromStdString(value.value().as_text())).toStdString();
    }
    Term term(const ParameterValue& value) const override
    {
        if (is_blank_expression(value))
            throw ValueNotSetError("Value is not set");
        return expression(value.value().as_text());
    }
    ValueMap write(const ParameterValue& value, StoredWriter&) const override
    {
        ValueMap written{{"value", value.value()}};
        if (const ParameterValue* prompt = value.fields().find("prompt"))
            written["prompt"] = prompt->value();
        return written;
    }
    ParameterValue read(const Value& stored, const StoredReader&) const override
    {
        const Value& prompt = stored["prompt"];
        return variable(stored["value"].as_text(), prompt.is_text() ? prompt.as_text() : std::string());
    }
};

}

const ValueType& none()
{
    static const PrimitiveType type("NoneValue", {});
    return type;
}

const ValueType& text()
{
    static const PrimitiveType type("StrValue", {Kind::text});
    return type;
}

const ValueType& text_or_none()
{
    static const PrimitiveType type("StrNoneValue", {Kind::text});
    return type;
}

const ValueType& integer()
{
    static const PrimitiveType type("IntValue", {Kind::integer, Kind::boolean});
    return type;
}

const ValueType& real()
{
    static const PrimitiveType type("FloatValue", {Kind::real});
    return type;
}

const ValueType& boolean()
{
    static const PrimitiveType type("BoolValue", {Kind::boolean});
    return type;
}

const ValueType& hidden_text()
{
    static const HiddenTextType type;
    return type;
}

ParameterValue hidden_text(const Secret& text)
{
    auto* secrets = current_secrets();
    if (!secrets)
        throw RuntimeError("A hidden text can't be kept while no project is open.");
    // A key of its own for each text: copies and older states of the project share the keys that they know.
    std::string key = HIDDEN_TEXT_KEY + to_hex(uuid4_bytes());
    secrets->keep(key, text);
    ParameterValue value(hidden_text(), Value(text));
    value.fields().set("vault_key", ParameterValue(values::text(), std::move(key)));
    return value;
}

const ValueType& vault_entry()
{
    static const VaultEntryType type;
    return type;
}

const ValueType& implicit_wait()
{
    static const ImplicitWaitType type;
    return type;
}

const ValueType& variable()
{
    static const VariableType type;
    return type;
}

ParameterValue variable(std::string expression, std::string prompt)
{
    ParameterValue value(variable(), std::move(expression));
    if (!prompt.empty())
        value.fields().set("prompt", ParameterValue(text(), std::move(prompt)));
    return value;
}

bool is_variable(const ParameterValue& value)
{
    return &value.type() == &variable();
}

bool is_blank_expression(const ParameterValue& value)
{
    return is_variable(value) && value.content() && trim(value.value().as_text()).empty();
}

}
