#pragma once

#include "tarvik/actions/action.h"
#include "tarvik/actions/arguments.h"
#include "tarvik/table/csv.h"
#include "tarvik/table/table.h"
#include "tarvik/table/workbook.h"

#include <optional>
#include <string>
#include <vector>

// Actions that read tables:
//
//   Table prices = ExcelTableReader{.file_path = "prices.xlsx", .header_row = 2, .mapping_key = "Code"}();
//
namespace tarvik {

template <class Self>
using TableAction = BaseAction<Self, "actions.tables">;

// The Excel file of an action. It is opened when the arguments are checked, and then stays as it was.
class ExcelFile
{
public:
    ExcelFile() = default;
    ExcelFile(std::filesystem::path path) : path_(std::move(path)) {}
    ExcelFile(const char* path) : path_(path) {}

    const std::filesystem::path& path() const { return path_; }
    const Workbook& workbook() const;
    // By name, by number from 0 on, or null for the one that was in front when the file was saved.
    std::size_t sheet(const Value& sheet) const; // throws ExcelInvalidSheet

    bool operator==(const ExcelFile& other) const { return path_ == other.path_; }

private:
    std::filesystem::path path_;
    mutable std::shared_ptr<const Workbook> workbook_;
};
TARVIK_SIMPLE_CODEC(ExcelFile);

// Every table of a sheet that begins with the expected header. An empty row ends it.
struct ExcelAutoReader : TableAction<ExcelAutoReader>
{
    Required<ExcelFile> file_path;
    Required<std::vector<std::string>> expected_header;
    Value sheet, mapping_key;
    bool skip_same_mapping_keys = false;

    void check() const;
    std::vector<std::shared_ptr<Table>> execute() const;
    static const RecordType& record_type();
};

// The table below one row of a sheet.
struct ExcelTableReader : TableAction<ExcelTableReader>
{
    Required<ExcelFile> file_path;
    Required<int> header_row;
    std::optional<int> end_row, start_col, end_col;
    Value sheet, mapping_key;
    bool skip_same_mapping_keys = false;
    std::vector<std::string> header_fields; // in place of what the header row says
    std::string table_name;

    void check() const;
    std::shared_ptr<Table> execute() const;
    static const RecordType& record_type();
};

// The rows of a part of a sheet, one after the other.
struct ExcelLineReader : TableAction<ExcelLineReader>
{
    Required<ExcelFile> file_path;
    std::optional<int> start_row, end_row, start_col, end_col;
    Value sheet;

    void check() const;
    LazySequence<TableRow> execute() const;
    static const RecordType& record_type();
};

struct ExcelGetSheetNames : TableAction<ExcelGetSheetNames>
{
    Required<ExcelFile> file_path;

    void check() const { file_path.get().workbook(); }
    std::vector<std::string> execute() const { return file_path.get().workbook().sheet_names(); }
    static const RecordType& record_type();
};

// A file whose first line is the expected header. That line is also row 0 of the table.
struct CSVTableReader : TableAction<CSVTableReader>, CsvFile
{
    Required<std::vector<std::string>> expected_header;

    void check() const;
    std::shared_ptr<Table> execute() const;
    static const RecordType& record_type();
};

struct CSVLineReader : TableAction<CSVLineReader>, CsvFile
{
    LazySequence<TableRow> execute() const;
    static const RecordType& record_type();
};

// A table out of a text, such as one from the clipboard.
struct StringTableReader : TableAction<StringTableReader>
{
    Required<std::string> string_table;
    std::string line_delimiter = "\r\n", column_delimiter = "\t";
    bool include_header = true;

    std::shared_ptr<Table> execute() const;
    static const RecordType& record_type();
};

}
