#pragma once

#include "tarvik/base/lazy_sequence.h"
#include "tarvik/table/row_cells.h"

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace tarvik {

// A part of a sheet. Rows and columns count from 1, both ends belong to it.
struct SheetWindow
{
    std::optional<int> min_row, max_row, min_column, max_column; // nothing = as far as cells are used
};

// An Excel file (xlsx). Formulas stand for the values that were saved with them; all cells of a merged range
// have the value of its first one.
class Workbook
{
public:
    // Throws FileNotFoundError, and TablesException for what is no such file.
    explicit Workbook(const std::filesystem::path& file);

    const std::vector<std::string>& sheet_names() const;
    std::size_t active_sheet() const;

    // Every row of the window with all its cells: null, bool, integer, number, text or date-time. The rows
    // are read one after the other, so a long sheet takes no more memory than a short one.
    LazySequence<RowCells> rows(std::size_t sheet, const SheetWindow& window = {}) const;

    struct Content; // shared with the rows that are still read

private:
    std::shared_ptr<const Content> content_;
};

}
