"""Tables out of Excel and CSV files and out of texts."""

from tarvik._tables import (
    CSVLineReader, CSVTableReader, ExcelAutoReader, ExcelGetSheetNames, ExcelLineReader, ExcelTableReader,
    StringTableReader, Table, TableHeader, TableRow,
)
from tarvik.core.utils.exceptions import (
    ExcelInvalidSheet, ExcelTableHeaderNotFound, TableHeaderNotProvided, TablesException,
)
