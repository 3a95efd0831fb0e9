#pragma once

#include "cli/reader/configuration.h"

#include <utility>

// Compares what the reader read with the true values.
namespace tarvik::cli {

struct Accuracy
{
    ValueMap metrics; // as "metrics.json" holds them
    // The key, then each column twice, the truth beside what was read. Equal cells are empty.
    DataTable differences;
};
void save_differences(const std::filesystem::path& file, const DataTable& differences);

struct ComparisonOptions
{
    StatsConfig config;
    std::string key_column = "file_name"; // by which the rows of both tables belong together
    bool keeps_equal = true;              // also rows and columns without any difference
};

// Logs the figures. Throws RuntimeError where the tables have nothing in common, or lack a required column.
Accuracy calculate_metrics(const DataTable& read, const DataTable& truth, const ComparisonOptions& options);

}
