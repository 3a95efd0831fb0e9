#pragma once

#include "tarvik/record/record.h"
#include "tarvik/table/errors.h"
#include "tarvik/table/row_cells.h"

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <variant>
#include <vector>

namespace tarvik {

// The names of a table's columns.
struct TableHeader
{
    std::vector<std::string> keys;            // as read
    std::vector<std::string> normalized_keys; // always made from the keys
    int start_column = 0, end_column = 0;     // in the row it was read from, from 1 on; 0 = no columns

    // The cells from the first filled one to the next empty one. The custom keys replace what was read there.
    // Throws ValidationError for cells that are no texts, ValueError for another number of custom keys.
    static TableHeader create_from_row(const ValueList& row,
                                       const std::vector<std::string>& custom_keys = {});

    // Where the column of this name or number stands. Negative numbers count from the end and stay as they
    // are. Throws ValueError.
    std::int64_t position(const Value& column) const;

    static const RecordType& record_type();
};

std::string normalize_header_key(std::string_view key); // "Částka\nza kus" -> "castka za kus"

struct TableRow
{
    int index = 0;
    std::shared_ptr<TableHeader> header; // null for a row that belongs to no table
    RowCells values;

    // By position, from the end when negative, or by the name of the column. Throws IndexError, ValueError.
    const Value& operator[](const Value& column) const;

    static const RecordType& record_type();
};

// Rows below one header, in their order. Each has a key: its index, or the texts of the mapping columns.
struct Table
{
    using Key = std::variant<std::int64_t, std::string>;
    using Entry = std::pair<Key, std::shared_ptr<TableRow>>;

    std::string title;
    std::shared_ptr<TableHeader> header = std::make_shared<TableHeader>();
    Value mapping_key; // a column, a list of columns, or null

    const std::vector<Entry>& rows() const { return rows_; }
    // Throws KeyError for a key that is there already, ValueError for a row of another length. With
    // `skip_duplicates` such a row is left out.
    Key add_row_raw(int index, RowCells values, bool skip_duplicates = false);

    // By its key, or by the list of texts that the key is made of. Throws KeyError.
    const std::shared_ptr<TableRow>& operator[](const Value& key) const;

    ValueList get_column(const Value& column) const;
    ValueList dump_by_rows(bool use_normalized_keys = true) const;   // a mapping for each row
    ValueMap dump_by_columns(bool use_normalized_keys = true) const; // a list for each column

    static const RecordType& record_type();

private:
    void find_mapping_columns();
    Key key_of(int index, const RowCells& values) const;

    std::vector<std::int64_t> mapping_columns_;
    std::vector<Entry> rows_;
    std::unordered_map<Key, std::size_t> places_; // in the rows
};

std::string join_multi_map_key(const std::vector<std::string>& texts);

}
