/*
 * Reads CSV files into tables of typed values and writes such tables back. Loading goes in stages:
 * read_texts gives texts and nulls, unnamed columns are dropped, headers are renamed to column
 * names, keys are checked, and then each column is converted as a whole. The stages depend on this
 * order, since later ones use column positions and expect cells that are still text or null.
 * Saving and loading again drops the row numbers that save_csv adds.
 */
#include "cli/reader/data_table.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/base/number_text.h"
#include "tarvik/base/text.h"
#include "tarvik/record/enumeration.h"
#include "tarvik/table/csv.h"

#include <algorithm>
#include <set>

namespace tarvik::cli {

namespace {

// Turns the exception of enum_from into an empty result, because a file may hold columns of its
// own that are no error.
std::optional<DataColumnNames> known_column(const std::string& name)
{
    try {
        return enum_from<DataColumnNames>(name);
    } catch (const ValueError&) {
        return {};
    }
}

// Ignores case, so "True" and "FALSE" both count. Other texts, "1" among them, give an empty
// result.
std::optional<bool> flag_from(const std::string& text)
{
    const std::string lower = ascii_lower(text);
    return lower == "true" ? std::optional(true) : lower == "false" ? std::optional(false) : std::nullopt;
}

Value date_from(const std::string& text)
{
    try {
        return parse_date(text);
    } catch (const ValueError&) {
        return text; // equal to the same text only
    }
}

// Strict reading by the type of the column, with ValueError for a text that does not fit. Dates
// are looked up first, because DF_DATES decides on them and not column_type; a date that cannot be
// parsed stays text.
Value typed(const std::string& text, DataColumnNames column)
{
    if (std::ranges::find(DF_DATES, column) != DF_DATES.end())
        return date_from(text);
    switch (column_type(column)) {
    case ColumnType::real:
        if (const auto number = number_from<double>(text))
            return *number;
        throw ValueError("'" + text + "' is no number.");
    case ColumnType::flag:
    case ColumnType::optional_flag:
        if (const auto flag = flag_from(text))
            return *flag;
        throw ValueError("'" + text + "' is neither True nor False.");
    case ColumnType::text:
        break;
    }
    return text;
}

// All cells of the column are numbers, or truth values, or else texts.
void infer(DataTable& table, std::size_t column)
{
    // The whole column is tested before a cell is changed, so that it never ends up half
    // converted. Cells "1", null and "2.5" become numbers around the null, but "1" and "x" both
    // stay text. A column of nulls passes the test and remains as it is.
    auto all_are = [&](auto read) {
        return std::ranges::all_of(table.rows, [&](const ValueList& row) {
            return row[column].is_null() || read(row[column].as_text());
        });
    };
    auto convert = [&](auto read) {
        for (ValueList& row : table.rows)
            if (!row[column].is_null())
                row[column] = *read(row[column].as_text());
    };
    if (all_are(number_from<double>))
        convert(number_from<double>);
    else if (all_are(flag_from))
        convert(flag_from);
}

void convert(DataTable& table, std::size_t column, DataColumnNames name, const std::filesystem::path& file)
{
    for (std::size_t row = 0; row < table.rows.size(); ++row) {
        Value& cell = table.rows[row][column];
        // Missing cells stay null, except under a plain flag, which needs a value: there typed
        // throws for them. An optional flag may be missing.
        if (cell.is_null() && column_type(name) != ColumnType::flag)
            continue;
        try {
            cell = typed(cell.is_null() ? "" : cell.as_text(), name);
        } catch (const ValueError& error) {
            // The row counts from 1 among the rows still in the table, without the header, blank
            // lines and rows that had no key, so it can be lower than the line in the file.
            throw ValueError("The column " + table.columns[column] + " of '" + file.string() + "', row " +
                             std::to_string(row + 1) + ": " + error.message());
        }
    }
}

// The first line that is not blank gives the columns, and the rest become rows. Empty cells turn
// into null, so a missing value looks the same to all later steps.
DataTable read_texts(const std::filesystem::path& file)
{
    CsvReader lines({.file_path = file});
    DataTable table;
    while (const auto line = lines.next()) {
        if (line->empty())
            continue;
        if (table.columns.empty()) {
            for (const Value& name : *line)
                table.columns.push_back(name.as_text());
            continue;
        }
        ValueList row = *line;
        // Must come before the resize below, which would cut off surplus cells without a word.
        // Shorter rows are filled up with nulls.
        if (row.size() > table.columns.size())
            throw ValueError("A row of '" + file.string() + "' has more cells than there are columns.");
        row.resize(table.columns.size());
        for (Value& cell : row)
            if (cell == Value(""))
                cell = {};
        table.rows.push_back(std::move(row));
    }
    return table;
}

// The numbers of the rows, which an export begins with, are no values.
void drop_unnamed_columns(DataTable& table)
{
    // Searches again after each removal, because the positions behind the erased column have
    // moved. Column and cells go together, so that rows keep matching the header.
    while (const auto column = table.position("")) {
        table.columns.erase(table.columns.begin() + std::ptrdiff_t(*column));
        for (ValueList& row : table.rows)
            row.erase(row.begin() + std::ptrdiff_t(*column));
    }
}

// Makes the key usable to match rows: KeyError without the column, RuntimeError without rows,
// ValueError for a key that occurs twice.
void check_keys(DataTable& table, const std::string& key_column, const std::filesystem::path& file)
{
    const auto key = table.position(key_column);
    if (!key)
        throw KeyError("The file '" + file.string() + "' has no column '" + key_column + "'.");
    // Comes before both checks below: a file whose rows all lack a key counts as empty, and
    // missing keys are not taken for duplicates of each other.
    std::erase_if(table.rows, [&](const ValueList& row) { return row[*key].is_null(); });
    if (table.rows.empty())
        throw RuntimeError("File '" + file.string() + "' contains zero records");
    std::set<std::string> known;
    for (const ValueList& row : table.rows)
        if (!known.insert(printed(row[*key])).second)
            throw ValueError("The column " + key_column + " of '" + file.string() + "' holds " +
                             printed(row[*key]) + " twice.");
}

}

std::optional<std::size_t> DataTable::position(std::string_view column) const
{
    auto found = std::ranges::find(columns, column);
    return found == columns.end() ? std::nullopt : std::optional(std::size_t(found - columns.begin()));
}

// New columns go to the end, so that cells already stored keep their positions. With columns a, b
// and a new row holding a and c, the columns become a, b, c, the new row has null for b, and each
// earlier row gets a null for c.
void DataTable::add(const ValueMap& row)
{
    for (const auto& [name, value] : row)
        if (!position(name.as_text()))
            columns.push_back(name.as_text());
    ValueList cells;
    for (const std::string& column : columns) {
        const Value* value = row.find(column);
        cells.push_back(value ? *value : Value());
    }
    rows.push_back(std::move(cells));
    for (ValueList& earlier : rows)
        earlier.resize(columns.size());
}

DataTable load_csv(const std::filesystem::path& file, const std::string& key_column,
                   const ColumnHeaders& headers)
{
    DataTable table = read_texts(file);
    // Must happen before positions are collected in named, since erasing a column would shift
    // them.
    drop_unnamed_columns(table);
    std::set<std::size_t> named;
    for (const auto& [name, header] : headers)
        if (const auto column = table.position(header)) {
            table.columns[*column] = enum_text(name);
            named.insert(*column);
        }
    check_keys(table, key_column, file);
    for (std::size_t column = 0; column < table.columns.size(); ++column) {
        const auto known = known_column(table.columns[column]);
        const bool is_date = known && std::ranges::find(DF_DATES, *known) != DF_DATES.end();
        // Without headers, each known column is read strictly. With headers, a column that merely
        // shares a known name but was not mapped is inferred instead, unless it is a date.
        if (known && (headers.empty() || named.contains(column) || is_date))
            convert(table, column, *known, file);
        else
            infer(table, column);
    }
    return table;
}

// Fields with a comma, quote or line break are put in quotes and inner quotes doubled: 5" pipe,
// long becomes "5"" pipe, long". Null is written as an empty field, which read_texts turns into
// null again.
std::string csv_line(const ValueList& cells)
{
    std::vector<std::string> fields;
    for (const Value& cell : cells) {
        std::string text = cell.is_null()        ? ""
                           : cell.is_text()      ? cell.as_text()
                           : cell.get_if<Date>() ? iso_text(*cell.get_if<Date>())
                                                 : printed(cell);
        if (text.find_first_of(",\"\r\n") != text.npos)
            text = "\"" + replace_all(text, "\"", "\"\"") + "\"";
        fields.push_back(std::move(text));
    }
    return join(fields, ",") + "\n";
}

// Rows are numbered from 0 under a header without a name, which is how drop_unnamed_columns
// recognises them on loading.
void save_csv(const std::filesystem::path& file, const DataTable& table)
{
    ValueList header{""};
    for (const std::string& column : table.columns)
        header.push_back(column);
    std::string text = csv_line(header);
    for (std::size_t row = 0; row < table.rows.size(); ++row) {
        ValueList cells{row};
        cells.insert(cells.end(), table.rows[row].begin(), table.rows[row].end());
        text += csv_line(cells);
    }
    write_file(file, text);
}

// Reads no further than the first line. A file without one gives an empty list.
std::vector<std::string> csv_header(const std::filesystem::path& file)
{
    std::vector<std::string> names;
    for (const Value& name : CsvReader({.file_path = file}).next().value_or(ValueList()))
        names.push_back(name.as_text());
    return names;
}

// The key column must exist, as its position is used unchecked. Header and rows pass through the
// same rotation, which keeps the other columns in order: with the key at 2, a, b, key, c becomes
// key, a, b, c.
void save_csv_by_key(const std::filesystem::path& file, const DataTable& table, const std::string& key_column)
{
    const std::size_t key = *table.position(key_column);
    auto line = [&](ValueList cells) {
        std::rotate(cells.begin(), cells.begin() + std::ptrdiff_t(key),
                    cells.begin() + std::ptrdiff_t(key) + 1);
        return csv_line(cells);
    };
    std::string text = line({table.columns.begin(), table.columns.end()});
    for (const ValueList& row : table.rows)
        text += line(row);
    write_file(file, text);
}

}
