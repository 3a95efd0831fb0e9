/*
 * Defines the two value types with rows: names paired with search objects, and plain rows of
 * texts. The first keeps its table as one object inside a Value, which search_table puts in and
 * search_table_in takes out, so it has its own way to write and read files. The second is a list
 * of lists and leaves storing to ValueType.
 */
#include "editor/core/values/tables.h"

#include "editor/core/values/lost_value.h"
#include "tarvik/actions/arguments.h"
#include "tarvik/base/exceptions.h"

namespace tarvik::editor {

namespace {

class SearchTableType final : public ValueType
{
public:
    SearchTableType() : ValueType("misc", "SearchObjectKeywordValue") {}

    bool accepts(const Value& content) const override { return search_table_in(content) != nullptr; }
    std::string text(const ParameterValue&) const override { return {}; }
    // Pairs of a name and a search object.
    Term term(const ParameterValue& value) const override
    {
        std::vector<Term> pairs;
        for (const auto& [name, object] : rows(value))
            pairs.push_back(list({name, object.term()}));
        return list(std::move(pairs));
    }
    ValueMap write(const ParameterValue& value, StoredWriter& writer) const override
    {
        // Without a table nothing is written, and rows() must not be called.
        if (!value.content())
            return {};
        ValueList written;
        for (const auto& [name, object] : rows(value))
            written.push_back(ValueList{name, object.write(writer)});
        // One pair for each row, such as [["Name", object]] under "value"; read expects the same
        // shape.
        return {{"value", std::move(written)}};
    }
    ParameterValue read(const Value& stored, const StoredReader& reader) const override
    {
        const Value& written = stored["value"];
        if (written.is_null())
            return ParameterValue(*this);
        SearchObjectKeyword table;
        for (const Value& row : written.as_list()) {
            if (row.as_list().size() != 2)
                throw ValueError("A row is no name with a search object: " + printed(row));
            ParameterValue object = ParameterValue::read(row.as_list()[1], reader);
            // One lost object refuses the whole table, so no row drops out without notice.
            if (has_lost(object))
                throw ValueError("A row holds a search object of another version: " + printed(row));
            table.rows.emplace_back(row.as_list()[0].as_text(), std::move(object));
        }
        return {*this, search_table(table)};
    }

private:
    // The value must hold a table, since search_table_in gives null for anything else.
    static const std::vector<std::pair<std::string, ParameterValue>>& rows(const ParameterValue& value)
    {
        return search_table_in(value.value())->rows;
    }
};

class TextTableType final : public ValueType
{
public:
    TextTableType() : ValueType("misc", "KeywordValueValue") {}

    // Rows may differ in length, and empty ones pass: [["a", "b"], []] is accepted, [["a", 1]] is
    // not.
    bool accepts(const Value& content) const override
    {
        return content.is_list() && std::ranges::all_of(content.as_list(), [](const Value& row) {
                   return row.is_list() && std::ranges::all_of(row.as_list(), &Value::is_text);
               });
    }
    std::string text(const ParameterValue& value) const override { return printed(value.value()); }
    Term term(const ParameterValue& value) const override { return value.value(); }
};

}

Value search_table(const SearchObjectKeyword& table)
{
    return value_of_object(table);
}

const SearchObjectKeyword* search_table_in(const Value& value)
{
    return object_in<SearchObjectKeyword>(value);
}

const ValueType& values::search_table()
{
    static const SearchTableType type;
    return type;
}

const ValueType& values::text_table()
{
    static const TextTableType type;
    return type;
}

}
