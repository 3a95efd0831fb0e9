/*
 * Implements values that are a map with fixed keys. The map handed to each type sets its keys and
 * defaults; reading fills a copy of it from the stored object, and writing gives the entries back
 * without a wrapper.
 */
#include "editor/core/values/data.h"

namespace tarvik::editor::values {

namespace {

// Files hold the entries beside the class.
class DataType final : public ValueType
{
public:
    DataType(std::string module, std::string name, ValueMap empty)
        : ValueType(std::move(module), std::move(name)), empty_(std::move(empty))
    {
    }

    bool accepts(const Value& content) const override { return content.is_map(); }
    std::string text(const ParameterValue& value) const override { return value.value()[first()].as_text(); }
    Term term(const ParameterValue& value) const override { return value.value(); }
    ValueMap write(const ParameterValue& value, StoredWriter& writer) const override
    {
        // A value without content is written as the defaults.
        return writer.plain(value.content().value_or(empty_)).as_map();
    }
    ParameterValue read(const Value& stored, const StoredReader& reader) const override
    {
        const Value& older = stored["value"]; // the entries, or only the first one
        ValueMap data = empty_;
        // Keys outside the defaults are dropped. An entry beside the class wins over one under
        // "value" because it comes second, and null replaces nothing.
        for (auto& [name, value] : data)
            for (const Value* source : {&older, &stored})
                if (const Value& given = (*source)[name.as_text()]; !given.is_null())
                    value = reader.plain(given);
        // An older text "total" becomes the "name" of an assignment or the "prompt" of an AI
        // prompt.
        if (older.is_text())
            data[first()] = older;
        return {*this, std::move(data)};
    }

private:
    // Both the shown text and the older form depend on this entry, so "name" and "prompt" must
    // stay in front.
    const std::string& first() const { return empty_.begin()->first.as_text(); }

    const ValueMap empty_;
};

}

const ValueType& assignment()
{
    static const DataType type("misc", "VariableDropdownDataValue", new_assignment());
    return type;
}

ValueMap new_assignment(std::string name, std::string expression)
{
    return {{"name", std::move(name)}, {"expression", std::move(expression)}, {"prompts", ValueList()}};
}

const ValueType& ai_prompt()
{
    static const DataType type("ai", "AIPromptValue", new_ai_prompt());
    return type;
}

ValueMap new_ai_prompt(std::string prompt)
{
    return {{"prompt", std::move(prompt)},
            {"history", ValueList()},
            {"original_actions", nullptr},
            {"actions_hash", nullptr}};
}

}
