#include "tarvik/table/readers.h"

#include "tarvik/base/text.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

void check_header(const std::vector<std::string>& expected)
{
    if (expected.empty())
        throw TableHeaderNotProvided(
            "Expected header can not be an empty list. Please provide at least one column name.");
}

void check_bounds(const SheetWindow& window)
{
    if (window.min_row && window.max_row && *window.max_row < *window.min_row)
        throw ValueError(
            fmt::format("max_row={} is smaller then min_row={}", *window.max_row, *window.min_row));
    if (window.min_column && window.max_column && *window.max_column < *window.min_column)
        throw ValueError(
            fmt::format("max_col={} is smaller then min_col={}", *window.max_column, *window.min_column));
}

// Empty cells may stand before the header, and further ones behind it.
bool is_row_header(const RowCells& cells, const std::vector<std::string>& expected)
{
    if (cells.is_empty())
        return false;
    std::size_t at = 0;
    while (cells[at].is_null())
        ++at;
    return std::ranges::all_of(expected, [&](const std::string& name) {
        const Value& cell = cells[at++];
        return cell.is_text() && cell.as_text() == name;
    });
}

std::shared_ptr<Table> new_table(const std::string& title, TableHeader header, const Value& mapping_key)
{
    auto table = std::make_shared<Table>(from_value<Table>(ValueMap{
        {"title", title},
        {"header", AnyRecord{&TableHeader::record_type(), std::make_shared<TableHeader>(std::move(header))}},
        {"mapping_key", mapping_key}}));
    return table;
}

// The cells below the header's names.
RowCells below_header(const RowCells& row, const TableHeader& header)
{
    return row.part(static_cast<std::size_t>(std::max(header.start_column - 1, 0)),
                    static_cast<std::size_t>(header.end_column));
}

std::vector<std::string> split_cells(const std::string& line, const std::string& delimiter)
{
    std::vector<std::string> cells = split(line, delimiter);
    std::ranges::transform(cells, cells.begin(), trim);
    return cells;
}

ValueList as_values(const std::vector<std::string>& texts)
{
    return {texts.begin(), texts.end()};
}

// A to Z, AA to ZZ, AAA...
std::vector<std::string> excel_column_names(std::size_t count)
{
    std::vector<std::string> names;
    for (std::size_t number = 1; number <= count; ++number) {
        std::string name;
        for (std::size_t i = number; i > 0; i = (i - 1) / 26)
            name.insert(name.begin(), static_cast<char>('A' + (i - 1) % 26));
        names.push_back(name);
    }
    return names;
}

template <class Reader>
RecordBuilder<Reader>& dialect_fields(RecordBuilder<Reader>& builder)
{
    return builder.field("delimiter", &Reader::delimiter)
        .field("encoding", &Reader::encoding)
        .doc("of the file, such as cp1250")
        .field("quotechar", &Reader::quotechar)
        .field("escapechar", &Reader::escapechar)
        .doc("takes the meaning from the next character")
        .field("doublequote", &Reader::doublequote)
        .doc("two quotes inside quotes are one")
        .field("skipinitialspace", &Reader::skipinitialspace)
        .field("quoting", &Reader::quoting)
        .min(0)
        .max(3)
        .doc("as in the module csv")
        .field("strict", &Reader::strict)
        .doc("refuses what other programs overlook");
}

// A header is read from a row that holds something, or refused.
ValueList header_cells(const RowCells& row)
{
    return row.is_empty() && row.size() > 0 ? ValueList{Value()} : row.used();
}

// Gives the rows numbers.
LazySequence<TableRow> numbered(std::function<std::optional<RowCells>()> next)
{
    return LazySequence<TableRow>([next = std::move(next), index = 0]() mutable -> std::optional<TableRow> {
        auto values = next();
        if (!values)
            return {};
        return TableRow{index++, nullptr, std::move(*values)};
    });
}

}

void ExcelAutoReader::check() const
{
    file_path.get().sheet(sheet);
    check_header(expected_header);
}

std::vector<std::shared_ptr<Table>> ExcelAutoReader::execute() const
{
    std::vector<std::shared_ptr<Table>> tables;
    bool is_inside = false;
    for (const RowCells& row : file_path.get().workbook().rows(file_path.get().sheet(sheet))) {
        if (!is_inside && is_row_header(row, expected_header)) {
            tables.push_back(new_table("", TableHeader::create_from_row(header_cells(row)), mapping_key));
            is_inside = true;
        } else if (is_inside && row.is_empty()) {
            is_inside = false;
        } else if (is_inside) {
            Table& table = *tables.back();
            table.add_row_raw(static_cast<int>(table.rows().size()), below_header(row, *table.header),
                              skip_same_mapping_keys);
        }
    }
    return tables;
}

void ExcelTableReader::check() const
{
    if (header_row < 1)
        throw TablesException(
            fmt::format("A header_row must be at least 1. Provided: {}.", header_row.get()));
    if (start_col && *start_col < 1)
        throw TablesException(fmt::format("A start_column must be at least 1. Provided: {}.", *start_col));
    file_path.get().sheet(sheet);
}

std::shared_ptr<Table> ExcelTableReader::execute() const
{
    SheetWindow window{header_row.get(), end_row, start_col, end_col};
    check_bounds(window);
    const Workbook& workbook = file_path.get().workbook();
    std::size_t number = file_path.get().sheet(sheet);

    std::shared_ptr<Table> table;
    int index = 0;
    auto rows = workbook.rows(number, window);
    auto header = rows.next();
    try {
        table = new_table(
            table_name,
            TableHeader::create_from_row(header_cells(header.value_or(ValueList{Value()})), header_fields),
            {});
    } catch (const ValidationError&) {
        throw ExcelTableHeaderNotFound(
            "Table header was not found and could not be created. Please check the "
            "provided coordinates or headers, and try again.");
    }
    if (!mapping_key.is_null())
        table = new_table(table_name, *table->header, mapping_key);
    for (const RowCells& row : rows)
        table->add_row_raw(index++, below_header(row, *table->header), skip_same_mapping_keys);
    return table;
}

void ExcelLineReader::check() const
{
    if (start_row && *start_row < 1)
        throw TablesException(fmt::format("A start_row must be at least 1. Provided: {}", *start_row));
    if (start_col && *start_col < 1)
        throw TablesException(fmt::format("A start_column must be at least 1. Provided: {}", *start_col));
    file_path.get().sheet(sheet);
}

LazySequence<TableRow> ExcelLineReader::execute() const
{
    SheetWindow window{start_row, end_row, start_col, end_col};
    auto rows = file_path.get().workbook().rows(file_path.get().sheet(sheet), window);
    return numbered([window, rows]() mutable {
        check_bounds(window);
        return rows.next();
    });
}

void CSVTableReader::check() const
{
    CsvFile::check();
    check_header(expected_header);
}

std::shared_ptr<Table> CSVTableReader::execute() const
{
    CsvReader lines(*this);
    std::shared_ptr<Table> table;
    while (auto line = lines.next()) {
        if (!table && !is_row_header(*line, expected_header))
            throw TablesException("Expected header does not match the actual header");
        if (!table)
            table = new_table("", TableHeader::create_from_row(*line), {});
        table->add_row_raw(static_cast<int>(table->rows().size()), std::move(*line));
    }
    return table ? table : std::make_shared<Table>();
}

LazySequence<TableRow> CSVLineReader::execute() const
{
    return numbered([file = CsvFile(*this), lines = std::shared_ptr<CsvReader>()]() mutable {
        if (!lines)
            lines = std::make_shared<CsvReader>(file);
        return lines->next();
    });
}

std::shared_ptr<Table> StringTableReader::execute() const
{
    std::string text = string_table;
    text.erase(text.find_last_not_of(line_delimiter) + 1);
    if (text.empty())
        return std::make_shared<Table>();
    std::vector<std::string> lines = split(text, line_delimiter);
    std::vector<std::string> keys = split_cells(lines.front(), column_delimiter);
    auto data = lines.begin();
    if (include_header)
        ++data;
    else
        keys = excel_column_names(keys.size());
    int columns = static_cast<int>(keys.size());
    TableHeader header = from_value<TableHeader>(
        ValueMap{{"keys", as_values(keys)}, {"start_column", 1}, {"end_column", columns}});
    auto table = new_table("", std::move(header), {});
    for (int index = 0; data != lines.end(); ++data)
        table->add_row_raw(index++, as_values(split_cells(*data, column_delimiter)));
    return table;
}

// clang-format off
const RecordType& ExcelAutoReader::record_type()
{
    static const RecordType type = RecordBuilder<ExcelAutoReader>("ExcelAutoReader")
        .fields(TARVIK_MEMBERS(ExcelAutoReader, file_path, expected_header))
        .field("sheet", &ExcelAutoReader::sheet).doc("its name, or its number from 0 on; None = the active one")
        .field("mapping_key", &ExcelAutoReader::mapping_key).doc("the column, or columns, by whose values the rows are found")
        .fields(TARVIK_MEMBERS(ExcelAutoReader, skip_same_mapping_keys));
    return type;
}

const RecordType& ExcelTableReader::record_type()
{
    static const RecordType type = RecordBuilder<ExcelTableReader>("ExcelTableReader")
        .fields(TARVIK_MEMBERS(ExcelTableReader, file_path, header_row, end_row, start_col, end_col))
        .field("sheet", &ExcelTableReader::sheet).doc("its name, or its number from 0 on; None = the active one")
        .field("mapping_key", &ExcelTableReader::mapping_key).doc("the column, or columns, by whose values the rows are found")
        .fields(TARVIK_MEMBERS(ExcelTableReader, skip_same_mapping_keys))
        .field("header_fields", &ExcelTableReader::header_fields).doc("names in place of what the header row says")
        .fields(TARVIK_MEMBERS(ExcelTableReader, table_name));
    return type;
}

const RecordType& ExcelLineReader::record_type()
{
    static const RecordType type = RecordBuilder<ExcelLineReader>("ExcelLineReader")
        .fields(TARVIK_MEMBERS(ExcelLineReader, file_path, start_row, end_row, start_col, end_col))
        .field("sheet", &ExcelLineReader::sheet).doc("its name, or its number from 0 on; None = the active one");
    return type;
}
// clang-format on

const RecordType& ExcelGetSheetNames::record_type()
{
    static const RecordType type = RecordBuilder<ExcelGetSheetNames>("ExcelGetSheetNames")
                                       .field("file_path", &ExcelGetSheetNames::file_path);
    return type;
}

const RecordType& CSVTableReader::record_type()
{
    static const RecordType type = [] {
        RecordBuilder<CSVTableReader> builder("CSVTableReader");
        builder.field("file_path", &CSVTableReader::file_path)
            .field("expected_header", &CSVTableReader::expected_header);
        return RecordType(dialect_fields(builder));
    }();
    return type;
}

const RecordType& CSVLineReader::record_type()
{
    static const RecordType type = [] {
        RecordBuilder<CSVLineReader> builder("CSVLineReader");
        builder.field("file_path", &CSVLineReader::file_path);
        return RecordType(dialect_fields(builder));
    }();
    return type;
}

const RecordType& StringTableReader::record_type()
{
    static const RecordType type = RecordBuilder<StringTableReader>("StringTableReader")
                                       .fields(TARVIK_MEMBERS(StringTableReader, string_table, line_delimiter,
                                                              column_delimiter, include_header));
    return type;
}

}
