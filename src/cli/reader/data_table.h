#pragma once

#include "tarvik/constants/reader.h"
#include "tarvik/record/value.h"

#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace tarvik::cli {

using ColumnHeaders = std::map<DataColumnNames, std::string>; // what a file calls them

// Rows of values under named columns. Null is a missing value.
struct DataTable
{
    std::vector<std::string> columns;
    std::vector<ValueList> rows;

    std::optional<std::size_t> position(std::string_view column) const;
    void add(const ValueMap& row); // with its columns, where they are new
};

// Reads texts, amounts, truth values and dates as what their columns hold. With headers of its own a file has
// only those columns; whatever else stands in it is what it reads like. Rows without a key are left out.
// Throws ValueError for a file without rows, without the key column, or with the same key twice.
DataTable load_csv(const std::filesystem::path& file, const std::string& key_column,
                   const ColumnHeaders& headers = {});

std::vector<std::string> csv_header(const std::filesystem::path& file);

// With the number of each row before it, or with the key column first.
void save_csv(const std::filesystem::path& file, const DataTable& table);
void save_csv_by_key(const std::filesystem::path& file, const DataTable& table,
                     const std::string& key_column);
std::string csv_line(const ValueList& cells); // with its line end

}
