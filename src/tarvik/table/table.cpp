/*
 * Builds tables out of rows of cells and finds their rows by key and their values by column. The
 * order matters: create_from_row makes the header, the last step of Table's record type turns the
 * mapping key into column positions, and only then can add_row_raw make the right keys. Rows stay
 * in the order they were added, while places_ leads from a key to its index in rows_. Headers are
 * shared between a table and its rows, which is how a row can be asked by column name.
 */
#include "tarvik/table/table.h"

#include "tarvik/base/text.h"
#include "tarvik/text/normalize.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

// Counts from the end when negative.
const Value& value_at(const RowCells& values, std::int64_t position)
{
    // In a row of 3 values, -1 leads to place 2, while -4 gives -1 and throws.
    const auto size = static_cast<std::int64_t>(values.size());
    std::int64_t place = position < 0 ? position + size : position;
    if (place < 0 || place >= size)
        throw IndexError(
            fmt::format("The row has no value at position {}, only {}.", position, values.size()));
    return values[static_cast<std::size_t>(place)];
}

std::string key_text(const Value& value)
{
    if (value.is_text())
        return value.as_text();
    // Microseconds appear in the key only when there are some, so a time on the full second has
    // the shorter text.
    if (auto* time = value.get_if<DateTime>())
        return format_time(*time, time->fields().microsecond ? "%Y-%m-%d %H:%M:%S.%f" : "%Y-%m-%d %H:%M:%S");
    return printed(value);
}

Value as_value(const Table::Key& key)
{
    return std::visit([](const auto& content) { return Value(content); }, key);
}

const std::vector<std::string>& names(const TableHeader& header, bool normalized)
{
    return normalized ? header.normalized_keys : header.keys;
}

}

std::string normalize_header_key(std::string_view key)
{
    // The letters become ASCII first, so that the lowering at the end has only ASCII to deal with.
    std::string line = replace_all(trim(to_ascii(key)), "\n", " ");
    // Only neighbouring blanks are equal here, so runs of them shrink to one and double letters
    // stay. A line break between two blanks has become a third blank by now and goes as well.
    auto both_blank = [](char a, char b) { return a == ' ' && b == ' '; };
    line.erase(std::ranges::unique(line, both_blank).begin(), line.end());
    return ascii_lower(line);
}

TableHeader TableHeader::create_from_row(const ValueList& row, const std::vector<std::string>& custom_keys)
{
    if (row.empty())
        return {};
    auto start = std::ranges::find_if_not(row, &Value::is_null);
    if (start == row.end())
        start = row.begin(); // nothing there is a name, which the check tells
    // For an empty cell, "A", "B", an empty cell and "C", the keys are "A" and "B", with
    // start_column 2 and end_column 3. "C" is left out.
    auto end = std::find_if(start + 1, row.end(), [](const Value& cell) { return cell.is_null(); });
    ValueList keys(start, end);
    // Compared with the number of cells that were read, so this has to come before they are
    // replaced.
    if (!custom_keys.empty() && custom_keys.size() != keys.size())
        throw ValueError(
            fmt::format("Length of custom header and loaded header from a file is different, {} != {}",
                        custom_keys.size(), keys.size()));
    if (!custom_keys.empty())
        keys.assign(custom_keys.begin(), custom_keys.end());
    // Goes through the record type and not straight into the members, because that checks the keys
    // and fills normalized_keys.
    return from_value<TableHeader>(ValueMap{
        {"keys", keys}, {"start_column", start - row.begin() + 1}, {"end_column", end - row.begin()}});
}

std::int64_t TableHeader::position(const Value& column) const
{
    if (column.is(Value::Kind::integer)) {
        // With 3 keys, 2 is returned and 3 throws. A negative number passes unchecked, and
        // value_at resolves it against the row later.
        if (column.as_integer() >= std::ssize(keys))
            throw ValueError(fmt::format("Invalid index-key '{}' for header, max-index: {}",
                                         column.as_integer(), std::ssize(keys) - 1));
        return column.as_integer();
    }
    if (column.is_text())
        for (const auto* known : {&normalized_keys, &keys})
            if (auto key = std::ranges::find(*known, column.as_text()); key != known->end())
                return key - known->begin();
    throw ValueError(fmt::format("Invalid key '{}' for header, valid keys: {}", key_text(column),
                                 printed(Value(ValueList(keys.begin(), keys.end())))));
}

const RecordType& TableHeader::record_type()
{
    static const RecordType type =
        RecordBuilder<TableHeader>("TableHeader", "The names of a table's columns.")
            .field("keys", &TableHeader::keys)
            .required()
            .fields(TARVIK_MEMBERS(TableHeader, normalized_keys, start_column, end_column))
            .after([](TableHeader& header, Problems&) {
                // Drops what the input may have brought along. Both lists must have the same
                // length and order, since position returns an index from either of them.
                header.normalized_keys.clear();
                std::ranges::transform(header.keys, std::back_inserter(header.normalized_keys),
                                       normalize_header_key);
            });
    return type;
}

const Value& TableRow::operator[](const Value& column) const
{
    // A number needs no header, so it works for a row without a table too. It is checked against
    // the row alone and fails with an IndexError.
    if (column.is(Value::Kind::integer))
        return value_at(values, column.as_integer());
    if (!column.is_text())
        throw ValueError(fmt::format("Invalid type of key '{}'", column.type_name()));
    if (!header)
        throw ValueError(
            fmt::format("Can't access value by '{}' key, as header wasn't defined", column.as_text()));
    return value_at(values, header->position(column));
}

const RecordType& TableRow::record_type()
{
    static const RecordType type = RecordBuilder<TableRow>("TableRow", "One row, with or without a table.")
                                       .fields(TARVIK_MEMBERS(TableRow, index, header, values))
                                       .required();
    return type;
}

void Table::find_mapping_columns()
{
    // The number 0 is a valid column, so it must not be taken for a missing mapping key.
    if (!mapping_key.truth() && !mapping_key.is(Value::Kind::integer))
        return;
    ValueList columns = mapping_key.is_list() ? mapping_key.as_list() : ValueList{mapping_key};
    for (const Value& column : columns) {
        if (!column.is_text() && !column.is(Value::Kind::integer))
            throw ValueError("Invalid type of mapping_key argument, " + column.type_name());
        // The order of the mapping key is kept, as it decides the order of the texts in a row's
        // key.
        mapping_columns_.push_back(header->position(column));
    }
}

Table::Key Table::key_of(int index, const RowCells& values) const
{
    if (mapping_columns_.empty())
        return index;
    std::vector<std::string> texts;
    for (std::int64_t column : mapping_columns_)
        texts.push_back(key_text(value_at(values, column)));
    // The key is a text even when it comes from a single column of numbers, so such a row is not
    // found by an integer.
    return join_multi_map_key(texts);
}

Table::Key Table::add_row_raw(int index, RowCells values, bool skip_duplicates)
{
    auto check_length = [&] {
        if (values.size() != header->keys.size())
            throw ValueError(fmt::format("Length of row and header is different, row={} != header={}",
                                         values.size(), header->keys.size()));
    };
    // Without this, a row too short for a mapping column would fail in key_of with an IndexError
    // that does not mention the header.
    if (std::ranges::any_of(mapping_columns_,
                            [&](auto column) { return column >= static_cast<std::int64_t>(values.size()); }))
        check_length();
    Key key = key_of(index, values);
    bool is_known = places_.contains(key);
    if (is_known && !skip_duplicates)
        throw KeyError(fmt::format("Duplicated key '{}', already exist in the table, index={}",
                                   key_text(as_value(key)), index));
    // Runs for a skipped duplicate as well, so a row of the wrong length is reported even if it
    // would be left out.
    check_length();
    if (!is_known) {
        // The size before the row is added is the index it will get, so this line has to stay
        // ahead of the next one.
        places_.emplace(key, rows_.size());
        rows_.emplace_back(key, std::make_shared<TableRow>(TableRow{index, header, std::move(values)}));
    }
    // For a skipped duplicate this is the key of the row that was there before.
    return key;
}

const std::shared_ptr<TableRow>& Table::operator[](const Value& key) const
{
    Key wanted = std::int64_t(0);
    if (key.is(Value::Kind::integer))
        wanted = key.as_integer();
    else if (key.is_list()) {
        std::vector<std::string> texts;
        for (const Value& text : key.as_list())
            texts.push_back(text.as_text());
        // Joined in the same way as in key_of, so the list "A", "7" finds the same row as the text
        // "A__7".
        wanted = join_multi_map_key(texts);
    } else
        wanted = key.as_text();
    auto place = places_.find(wanted);
    if (place == places_.end())
        throw KeyError(printed(as_value(wanted)));
    return rows_[place->second].second;
}

ValueList Table::get_column(const Value& column) const
{
    // Looked up once for all rows. A negative position is counted from the end of each row by
    // value_at.
    std::int64_t position = header->position(column);
    ValueList values;
    for (const auto& [key, row] : rows_)
        values.push_back(value_at(row->values, position));
    return values;
}

ValueList Table::dump_by_rows(bool use_normalized_keys) const
{
    const auto& columns = names(*header, use_normalized_keys);
    ValueList dump;
    for (const auto& [key, row] : rows_) {
        ValueMap named;
        for (std::size_t i = 0; i < columns.size(); ++i)
            named.set(columns[i], row->values[i]);
        dump.emplace_back(std::move(named));
    }
    return dump;
}

ValueMap Table::dump_by_columns(bool use_normalized_keys) const
{
    const auto& columns = names(*header, use_normalized_keys);
    ValueMap dump;
    for (std::size_t i = 0; i < columns.size(); ++i)
        dump.set(columns[i], get_column(i));
    return dump;
}

const RecordType& Table::record_type()
{
    static const RecordType type = RecordBuilder<Table>("Table", "Rows below one header.")
                                       .fields(TARVIK_MEMBERS(Table, title, header, mapping_key))
                                       .required()
                                       .after([](Table& table, Problems& problems) {
                                           // A wrong mapping key becomes one of the problems of
                                           // the record, and the ValueError does not leave this
                                           // step.
                                           try {
                                               if (table.header)
                                                   table.find_mapping_columns();
                                           } catch (const ValueError& error) {
                                               problems.add(error.message());
                                           }
                                       });
    return type;
}

// Storing and looking up both use this, so a change of the separator reaches both sides.
std::string join_multi_map_key(const std::vector<std::string>& texts)
{
    return join(texts, "__");
}

}
