import csv
import io
import random
import zipfile
from datetime import date, datetime

import openpyxl
import pytest

from tarvik.actions.documents import (
    CSVLineReader, CSVTableReader, ExcelAutoReader, ExcelGetSheetNames, ExcelLineReader, ExcelTableReader, Table,
    TableHeader,
)
from tarvik.actions.documents.tables import (
    ExcelInvalidSheet, ExcelTableHeaderNotFound, StringTableReader, TableHeaderNotProvided, TablesException,
)


@pytest.fixture
def sheet(tmp_path):
    """Saves rows as an Excel file; `change` may add to the sheet before."""
    def save(rows, change=lambda sheet: None, title="Prices"):
        book = openpyxl.Workbook()
        for row in rows:
            book.active.append(row)
        book.active.title = title
        change(book.active)
        book.create_sheet("Empty")
        book.save(tmp_path / "prices.xlsx")
        return tmp_path / "prices.xlsx"

    return save


def values(rows):
    return [row.values for row in rows]


CELLS = [
    ["Name", 12, 12.5, True, None, datetime(2024, 5, 1, 14, 30), date(1900, 2, 3)],
    [None] * 7,
    ["Žluťoučký & <b>\n\"kůň\"", -3, 1e-7, False, "=1+1", " blanks ", 2**40],
]


def test_cells_are_what_the_usual_library_reads(sheet):
    def change(sheet):
        sheet["A9"].number_format = "yyyy"  # used, but empty
        sheet.merge_cells("I2:J4")
        sheet["I2"] = "both"

    file = sheet(CELLS, change)
    book = openpyxl.load_workbook(file, data_only=True)
    expected = [list(row) for row in book.active.iter_rows(values_only=True)]
    for row in 1, 2, 3:
        expected[row][8:10] = ["both", "both"]
    assert values(ExcelLineReader(file)()) == expected
    assert values(ExcelLineReader(file, start_row=2, end_row=3, start_col=3, end_col=4)()) == [row[2:4] for row in expected[1:3]]
    assert ExcelGetSheetNames(file)() == ["Prices", "Empty"]


def test_every_table_with_the_expected_header_is_found(sheet):
    file = sheet([
        ["about these prices"], [None, "Code", "Price", "Note"], [None, "a", 1, None, "beyond"], [None, "b", 2],
        [], ["left out"], ["Code", "Price"], ["c", 3], ["c", 4]])
    first, second = ExcelAutoReader(file, ["Code", "Price"], mapping_key="Code", skip_same_mapping_keys=True)()
    assert first.header.keys == ["Code", "Price", "Note"] and first["b"]["Price"] == 2 and first["a"].values == ["a", 1, None]
    assert second.dump_by_columns() == {"code": ["c"], "price": [3]}
    assert [key for key, row in first] == ["a", "b"] == list(first.rows)
    with pytest.raises(KeyError, match="Duplicated key 'c'"):
        ExcelAutoReader(file, ["Code", "Price"], mapping_key="Code")()


def test_one_table_has_the_columns_of_its_header(sheet):
    file = sheet([["x"], [None, None, "Code", "Price", None, "other"], [1, 2, "a", 5, 6, 7], [], [1, 2, "b", 8]])
    table = ExcelTableReader(file, header_row=2, start_col=2, table_name="mine")()
    assert values(table.rows.values()) == [["a", 5], [None, None], ["b", 8]] and table.title == "mine"
    assert ExcelTableReader(file, 2, end_row=3, start_col=3, header_fields=["c", "p"])().dump_by_rows() == [{"c": "a", "p": 5}]


@pytest.mark.parametrize("arguments, error, message", [
    ({"header_row": 0}, TablesException, r"at least 1. Provided: 0\."),
    ({"header_row": 1, "start_col": 0}, TablesException, r"A start_column must be at least 1. Provided: 0\."),
    ({"header_row": 5, "end_row": 2}, ValueError, "max_row=2 is smaller then min_row=5"),
    ({"header_row": 1, "sheet": "None"}, ExcelInvalidSheet, "sheet='None' not found"),
    ({"header_row": 1, "sheet": 2}, ExcelInvalidSheet, "'2' is out of range"),
    ({"header_row": 1, "sheet": 1.5}, TypeError, "Invalid type of sheet_id=float"),
    ({"header_row": 1, "sheet": 1}, ExcelTableHeaderNotFound, "Table header was not found"),
    ({"header_row": 2}, ExcelTableHeaderNotFound, "Table header was not found"),
    ({"header_row": 1, "header_fields": ["one"]}, ValueError, "is different, 1 != 2"),
    ({"header_row": 1, "mapping_key": "nothing"}, ValueError, "Invalid key 'nothing'"),
])
def test_mistakes_name_their_cause(sheet, arguments, error, message):
    file = sheet([["a", "b"], ["c", 3]])
    with pytest.raises(error, match=message):
        ExcelTableReader(file, **arguments)()


def test_what_is_no_excel_file_is_refused(tmp_path, sheet):
    with pytest.raises(FileNotFoundError):
        ExcelLineReader(tmp_path / "missing.xlsx")
    whole = sheet(CELLS * 50).read_bytes()
    cells = whole.index(b"xl/worksheets/sheet1.xml") + 100
    damaged = whole[:cells] + bytes(50) + whole[cells + 50:]
    other = tmp_path / "other.xlsx"
    for content in b"", b"text", b"PK text", b"\xd0\xcf\x11\xe0", whole[:-300], damaged:
        other.write_bytes(content)
        with pytest.raises(TablesException):
            list(ExcelLineReader(other)())
    with zipfile.ZipFile(tmp_path / "prices.ods", "w") as archive:
        archive.writestr("mimetype", "application/vnd.oasis.opendocument.spreadsheet")
    with pytest.raises(TablesException, match="prices.ods' is no Excel file .* Save it as one"):
        ExcelGetSheetNames(tmp_path / "prices.ods")()


DIALECTS = [
    {}, {"delimiter": ";"}, {"delimiter": "\t", "quotechar": "'"}, {"delimiter": "→"}, {"escapechar": "\\"},
    {"escapechar": "\\", "doublequote": False}, {"skipinitialspace": True}, {"quoting": csv.QUOTE_NONE}, {"strict": True},
]


@pytest.mark.parametrize("dialect", DIALECTS, ids=str)
def test_lines_are_those_of_the_standard_library(tmp_path, dialect):
    file = tmp_path / "lines.csv"
    letters = ["a", "ž", " ", "\n", "\r\n", "\r", '"', '""', "'", "\\", ",", ";", "\t", "→"]
    choice = random.Random(str(dialect))
    for _ in range(1000):
        text = "".join(choice.choices(letters, k=choice.randrange(14)))
        file.write_text(text, encoding="utf-8", newline="")
        try:
            expected = list(csv.reader(io.StringIO(text, newline=None), **dialect))
        except csv.Error as error:
            with pytest.raises(csv.Error):
                list(CSVLineReader(file, **dialect)())
            continue
        assert values(CSVLineReader(file, **dialect)()) == expected, repr(text)


def test_a_csv_table_begins_with_its_header(tmp_path):
    file = tmp_path / "orders.csv"
    file.write_text("Jméno;Částka\nEva;12\n", encoding="cp1250")
    table = CSVTableReader(file, ["Jméno"], delimiter=";", encoding="cp1250")()
    assert values(table.rows.values()) == [["Jméno", "Částka"], ["Eva", "12"]] and table[1]["castka"] == "12"
    with pytest.raises(UnicodeError, match="cp1250"):
        CSVTableReader(file, ["Jméno"], delimiter=";")()
    file.write_text("a,b\n1,2\n\n", encoding="utf-8-sig")  # as spreadsheets do
    for encoding in "utf-8", "utf-8-sig":
        with pytest.raises(ValueError, match="row=0 != header=2"):
            CSVTableReader(file, ["a"], encoding=encoding)()
    with pytest.raises(TablesException, match="does not match"):
        CSVTableReader(file, ["b"])()
    with pytest.raises(TableHeaderNotProvided):
        CSVTableReader(file, [])
    with pytest.raises(FileNotFoundError, match="Invalid file provided for processing: nothing.csv"):
        CSVTableReader("nothing.csv", [])


def test_tables_can_be_made_by_hand():
    table = Table(title="", header=TableHeader(keys=["a", "b"]), mapping_key=("a", "b"))
    assert table.add_row_raw(0, [1, "x"]) == "1__x" and table["1", "x"].index == 0 and len(table) == 1
    table["1__x"].values[1] = "changed"
    assert table["1__x"]["b"] == "changed"
    with pytest.raises(ValueError, match="keys"):
        TableHeader(keys=[1])
    assert values(StringTableReader("a\tb\n1\t2\n", "\n")().rows.values()) == [["1", "2"]]
