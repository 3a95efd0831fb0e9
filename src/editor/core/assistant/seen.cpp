/*
 * Reduces a value to plain data that can be shown to the service and compared. `seen` settles the
 * kinds that need special treatment and goes through the fields of composite values, while
 * `seen_content` handles values with content and calls `seen` again for the objects in a table.
 */
#include "editor/core/assistant/seen.h"

#include "editor/core/values/data.h"
#include "editor/core/values/image.h"
#include "editor/core/values/lost_value.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/tables.h"

namespace tarvik::editor {

namespace {

Value seen_content(const ParameterValue& value)
{
    const Value& content = value.value();
    // A table becomes a list of pairs, each with a name and what is seen of its object.
    if (auto* table = search_table_in(content)) {
        ValueList rows;
        for (const auto& [name, object] : table->rows)
            rows.push_back(ValueList{name, seen(object)});
        return rows;
    }
    if (&value.type() == &values::ai_prompt())
        return content["prompt"]; // not the blocks before the last answer, which stand in it too
    if (&value.type() == &values::assignment())
        return ValueMap{{"name", content["name"]}, {"expression", content["expression"]}};
    return picture_in(content) ? Value(value.text()) : content;
}

}

Value seen(const ParameterValue& value)
{
    // This comes before any look at the content, so hidden texts look alike whatever they hold,
    // even when they are unset.
    if (&value.type() == &values::hidden_text())
        return HIDDEN;
    if (&value.type() == &values::vault_entry())
        return value.content().value_or(nullptr);
    if (!value.type().fields().empty()) {
        ValueMap fields;
        for (const Parameter& field : value.type().fields())
            fields.set(field.name, seen(value[field.name]));
        return fields;
    }
    // An empty map marks a value as unset, which keeps it distinct from an empty text or null.
    const bool is_unset = !value.content() || is_lost(value) || &value.type() == &values::implicit_wait();
    return is_unset ? Value(ValueMap()) : seen_content(value);
}

}
