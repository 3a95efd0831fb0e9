"""Actions for tables, texts and documents.

    prices = ExcelTableReader("prices.xlsx", header_row=2, mapping_key="Code")()
    print(prices["A-17"]["Price"])
"""

from .reader import ProcessInvoice
from .tables import (
    CSVLineReader, CSVTableReader, ExcelAutoReader, ExcelGetSheetNames, ExcelLineReader, ExcelTableReader, Table,
    TableHeader, TableRow,
)
from .text import ImageExtractStructuredText, ProcessText
