#pragma once

#include "tarvik/record/value.h"

#include <filesystem>
#include <string>
#include <vector>

namespace tarvik {

struct NewSheet
{
    std::string name;
    std::vector<std::string> header;
    std::vector<ValueList> rows; // null, bool, numbers, texts, date-times and durations
};

// Writes an Excel file (xlsx), which appears whole or not at all.
void write_workbook(const std::filesystem::path& file, const std::vector<NewSheet>& sheets);

}
