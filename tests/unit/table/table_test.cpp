/*
 * Checks tables in memory and the readers that fill them from clipboard text, Excel files and CSV
 * files. A table finds its columns by name or number and its rows by position or by the values in
 * its mapping columns. The Excel tests build tiny archives by hand whose content would be huge
 * when unpacked, to show that memory stays bounded. The CSV test shifts its content along the file
 * so that special characters land on many different offsets.
 */
#include "support/temporary_folder.h"
#include "tarvik/base/content_limit.h"
#include "tarvik/base/files.h"
#include "tarvik/logging/zip_archive.h"
#include "tarvik/table/number_format.h"
#include "tarvik/table/readers.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;

// Turns an expected error into a single string of type and message, or "none" when nothing was
// thrown. Exceptions of other types pass through and fail the test.
std::string mistake(const std::function<void()>& action)
{
    try {
        action();
    } catch (const Error& error) {
        return error_name(error) + ": " + error.message();
    }
    return "none";
}

std::shared_ptr<Table> prices(const Value& mapping_key)
{
    // The second header holds a line break and a double space, and the last column mixes a text
    // with a date, so that normalizing and key building have something to do.
    auto table = std::make_shared<Table>(from_value<Table>(
        ValueMap{{"title", "Prices"},
                 {"header", ValueMap{{"keys", ValueList{"Částka", "Cena\n za kus", "Druh"}}}},
                 {"mapping_key", mapping_key}}));
    table->add_row_raw(0, {"item1", 12, "small"});
    table->add_row_raw(1, {"item2", 12.5, DateTime({.year = 2024, .month = 5, .day = 1})});
    return table;
}

TEST(Table, FindsColumnsByTheirNamesAndNumbers)
{
    auto table = prices({});
    const TableRow& row = *(*table)[0];
    // Normalizing lowers the case, strips the accents and joins white space, line breaks included,
    // into one space.
    EXPECT_EQ(table->header->normalized_keys, (std::vector<std::string>{"castka", "cena za kus", "druh"}));
    // The original name, the normalized one, the position and the position from the end all reach
    // the same column; with three columns -3 is the first.
    for (const Value& column : {Value("Částka"), Value("castka"), Value(0), Value(-3)})
        EXPECT_EQ(row[column], Value("item1"));
    // The key itself is not normalized: it must equal the original or the normalized name, and
    // this one is neither.
    EXPECT_EQ(
        mistake([&] { row["CASTKA"]; }),
        "ValueError: Invalid key 'CASTKA' for header, valid keys: ['Částka', 'Cena\\n za kus', 'Druh']");
    EXPECT_EQ(mistake([&] { table->get_column(3); }),
              "ValueError: Invalid index-key '3' for header, max-index: 2");
    EXPECT_EQ(table->get_column("druh")[0], Value("small"));
    // Dumps use the normalized names unless false asks for the original ones, as in the next
    // check.
    EXPECT_EQ(table->dump_by_rows()[1]["cena za kus"], Value(12.5));
    EXPECT_EQ(table->dump_by_columns(false)["Druh"].as_list().size(), 2u);
}

TEST(Table, FindsRowsByWhatStandsInTheMappingColumns)
{
    struct Case
    {
        Value mapping_key, first, second;
    };
    // Without a mapping, rows are found by position. One column gives its value as text, so the
    // number 12 becomes "12". Several columns are joined by two underscores, and a list of the
    // values works as well as the joined text.
    const Case CASES[] = {
        {{}, 0, 1},
        {"castka", "item1", "item2"},
        {1, "12", "12.5"},
        {ValueList{"Částka", 2}, "item1__small", "item2__2024-05-01 00:00:00"},
        {ValueList{"Částka", 2}, ValueList{"item1", "small"}, "item2__2024-05-01 00:00:00"},
    };
    for (const Case& c : CASES) {
        auto table = prices(c.mapping_key);
        EXPECT_EQ((*table)[c.first]->index, 0);
        EXPECT_EQ((*table)[c.second]->index, 1);
    }
    // The number 12 finds nothing although the text "12" would, because the keys built from the
    // column are texts.
    EXPECT_THROW((*prices(1))[12], KeyError);
    // A mapping column that the header lacks is refused when the table is made, not at the first
    // lookup.
    EXPECT_THROW(prices("nothing"), ValidationError);
}

TEST(Table, RefusesRowsThatDoNotFit)
{
    auto table = prices("castka");
    EXPECT_EQ(mistake([&] {
                  table->add_row_raw(7, {"item1", 1, 2});
              }),
              "KeyError: Duplicated key 'item1', already exist in the table, index=7");
    // The last argument accepts a duplicate key without an error, and the number of rows still
    // stays at two.
    table->add_row_raw(7, {"item1", 1, 2}, true);
    EXPECT_EQ(mistake([&] { table->add_row_raw(8, {"item3"}); }),
              "ValueError: Length of row and header is different, row=1 != header=3");
    EXPECT_EQ(table->rows().size(), 2u);
}

TEST(NumberFormat, TellsDatesFromNumbers)
{
    for (const char* format :
         {"d. m. yyyy", "yyyy\\-mm\\-dd", "[$-409]h:mm AM/PM", "[h]:mm", "[mm]:ss;@", "mmmm"})
        EXPECT_TRUE(is_date_format(format)) << format;
    // Letters that look like dates do not count within a colour name, in quotes, after a backslash
    // or after an underscore. In "0;yyyy" the first section decides, and it is a number.
    for (const char* format :
         {"General", "0.00", "#,##0 \"dny\"", "[Magenta]0", "0.00E+00", "0\\d", "0;yyyy", "0_m"})
        EXPECT_FALSE(is_date_format(format)) << format;
    // The whole part counts days and the fraction is the time: 0.25 of a day is 6 hours. The flag
    // selects the calendar that starts in 1904 with day 0.
    EXPECT_EQ(excel_date(45'413.25, false), DateTime({.year = 2024, .month = 5, .day = 1, .hour = 6}));
    EXPECT_EQ(excel_date(1, false), DateTime({.year = 1900}));
    EXPECT_EQ(excel_date(0, true), DateTime({.year = 1904}));
}

TEST(StringTableReader, ReadsWhatTheClipboardHolds)
{
    // Spaces around a header name are trimmed and the blank last line does no harm. Values stay
    // texts; no numbers are made of them.
    auto table = StringTableReader{.string_table = "a\t b \r\n1\t2\r\n\r\n"}();
    EXPECT_THAT(table->header->keys, ElementsAre("a", "b"));
    EXPECT_THAT((*table)[0]->values.all(), ElementsAre(Value("1"), Value("2")));

    std::string wide = "x";
    // 27 delimiters make 28 columns, which take letters as names when there is no header. Indexes
    // 25, 26 and 27 cross from Z to AA and AB.
    for (int i = 0; i < 27; ++i)
        wide += ";";
    table = StringTableReader{.string_table = wide, .column_delimiter = ";", .include_header = false}();
    EXPECT_EQ(table->header->keys.at(25) + table->header->keys.at(26) + table->header->keys.at(27), "ZAAAB");
    EXPECT_EQ(StringTableReader{.string_table = "\r\n"}()->header->start_column, 0);
}

// The parts of an Excel file with these rows and shared texts.
std::filesystem::path excel_file(const std::filesystem::path& folder, const std::string& rows,
                                 const std::string& texts)
{
    // The type also serves as the identifier, which is how the sheet in book.xml refers to its
    // relationship.
    const auto relation = [](const std::string& type, const std::string& file) {
        return "<Relationship Id='" + type + "' Type='/" + type + "' Target='" + file + "'/>";
    };
    logging::ZipArchive archive(folder / "a.xlsx");
    const std::pair<std::string, std::string> PARTS[] = {
        {"_rels/.rels", "<r>" + relation("officeDocument", "book.xml") + "</r>"},
        {"_rels/book.xml.rels",
         "<r>" + relation("sheet", "sheet.xml") + relation("sharedStrings", "texts.xml") + "</r>"},
        {"book.xml", "<workbook><sheet name='A' id='sheet'/></workbook>"},
        {"sheet.xml", "<worksheet>" + rows + "</worksheet>"},
        {"texts.xml", "<sst>" + texts + "</sst>"}};
    for (const auto& [name, content] : PARTS)
        archive.add_content(content, name, logging::ZipArchive::Method::compress);
    // A zip archive has its directory at the end, so it must be finished before a reader opens the
    // path.
    archive.finish();
    return folder / "a.xlsx";
}

TEST(ExcelFile, LeavesOutAFormatAtTheOtherEndOfTheSheet)
{
    const TemporaryFolder folder;
    // XFD1048576 is the last cell a sheet can have. It holds only a style, so it must not stretch
    // the sheet: one row with an empty cell and 7 comes out, and then the end.
    const Workbook book(excel_file(folder.path(),
                                   "<row r='1'><c r='B1'><v>7</v></c></row>"
                                   "<row r='1048576'><c r='XFD1048576' s='1'/></row>",
                                   ""));
    auto rows = book.rows(0);
    EXPECT_EQ(rows.next(), (ValueList{{}, 7}));
    EXPECT_FALSE(rows.next());
}

TEST(ExcelFile, ReadsFewCellsOfAHugeSheetAtOnce)
{
    const TemporaryFolder folder;
    const std::string text(1'000'000, 'a');
    // Each merged pair could repeat the value of its first cell, and the big range added below
    // covers nearly the whole sheet of 1,048,576 by 16,384 cells. Only B1 holds a text, so only C1
    // receives a copy.
    std::string merged = "<mergeCells>";
    for (int row = 1; row <= 100'000; ++row)
        merged += "<mergeCell ref='B" + std::to_string(row) + ":C" + std::to_string(row) + "'/>";
    const Workbook book(excel_file(folder.path(),
                                   "<row r='1'><c r='B1' t='s'><v>0</v></c></row>"
                                   "<row r='1048576'><c r='XFD1048576'><v>7</v></c></row>" +
                                       merged + "<mergeCell ref='E2:XFC1048575'/></mergeCells>",
                                   "<si><t>" + text + "</t></si>"));
    std::vector<RowCells> rows = book.rows(0).all(); // would be more than 600 GB
    ASSERT_EQ(rows.size(), 1'048'576u);
    EXPECT_EQ(rows[0].size(), 16'384u);
    EXPECT_EQ(rows[0].used(), (ValueList{{}, text, text}));
    // Rows without values still report the full width and equal a row of empty cells, though they
    // cannot all be stored cell by cell.
    EXPECT_EQ(rows[500], RowCells(ValueList(16'384)));
    EXPECT_EQ(rows.back()[16'383], Value(7));
}

TEST(ExcelFile, FillsNoMemoryFromASmallFile)
{
    const TemporaryFolder folder;
    std::string empty_texts;
    for (int i = 0; i < 10'000; ++i)
        empty_texts += "<si/>";
    // The limit must exist while the workbook is opened, since the shared texts are already read
    // then.
    const ContentLimit limit(100'000);
    // The empty texts are only 50,000 characters of XML, half the limit, but each still costs
    // memory once read. The second case is a single text that exceeds the limit by its length
    // while compressing to very little.
    for (const std::string& texts : {empty_texts, "<si><t>" + std::string(200'000, 'a') + "</t></si>"})
        EXPECT_THAT(mistake([&] { Workbook{excel_file(folder.path(), "", texts)}; }),
                    testing::HasSubstr("more than 1 GB"));
}

TEST(CsvReader, KeepsWhatStandsAtTheEdgeOfAPiece)
{
    TemporaryFolder folder;
    std::string text = "Name;Note\r\n";
    std::vector<std::string> notes;
    for (int i = 0; i < 30'000; ++i) {
        // The expected note has single quotes where the file doubles them, and a plain line feed
        // where the file has a carriage return before it. The 0 to 6 added letters vary the length
        // of the lines, so accented letters, quotes and line ends fall on changing offsets.
        notes.push_back("žluťoučký \"kůň\"\n" + std::string(static_cast<std::size_t>(i % 7), 'x'));
        text += std::to_string(i) + ";\"žluťoučký \"\"kůň\"\"\r\n" +
                std::string(static_cast<std::size_t>(i % 7), 'x') + "\"\r\n";
    }
    write_file(folder.path() / "notes.csv", text);
    CSVLineReader reader;
    reader.file_path = folder.path() / "notes.csv";
    reader.delimiter = ";";
    std::size_t line = 0;
    for (const TableRow& row : reader()) {
        if (line > 0) {
            ASSERT_EQ(row[1], Value(notes[line - 1])) << "line " << line;
        }
        ++line;
    }
    EXPECT_EQ(line, notes.size() + 1);
}

}
}
