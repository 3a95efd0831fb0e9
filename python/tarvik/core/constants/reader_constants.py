"""The columns of a table of invoices."""

from tarvik._core import DATE_FORMAT, DF_DTYPES, DataColumnNames

DF_DATES = [DataColumnNames.INVOICE_DATE.value, DataColumnNames.DUE_DATE.value, DataColumnNames.TAX_DATE.value]
KNOWN_DATA_COLUMNS = set(DF_DTYPES)
FILE_NAME_COL = DataColumnNames.FILE_NAME.value  # names the document that a row is about
