#pragma once

#include "cli/reader/data_table.h"

#include <set>

namespace tarvik::cli {

// What a file of settings tells of the columns.
struct StatsConfig
{
    std::vector<DataColumnNames> required_columns; // with which a document counts as read
    ColumnHeaders mapping_columns;                 // of the file with the true values
    std::set<DataColumnNames> export_columns;      // of the invoice; empty = all
};

// Throws ValueError for the first text that is no column, with where it came from.
std::vector<DataColumnNames> column_name_validation(const ValueList& names, const std::string& description);

StatsConfig load_config(const std::filesystem::path& file); // empty without a file

// A new folder for what a command writes, named as the folders of runs are.
std::filesystem::path create_run_log_folder(const std::filesystem::path& base,
                                            const std::string& script_name);

}
