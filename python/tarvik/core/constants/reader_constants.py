"""The columns of a table of invoices."""

from tarvik._core import (
    AMOUNT_DUE, CURRENCY, DATE_FORMAT, DF_DTYPES, PRIMARY_KEY, SECONDARY_KEY, TOTAL_AMOUNT, TOTAL_AMOUNT_VAT,
    TOTAL_AMOUNT_WITHOUT_VAT, DataColumnNames,
)

DF_DATES = [DataColumnNames.INVOICE_DATE.value, DataColumnNames.DUE_DATE.value, DataColumnNames.TAX_DATE.value]
KNOWN_DATA_COLUMNS = set(DF_DTYPES)
FILE_NAME_COL = DataColumnNames.FILE_NAME.value  # names the document that a row is about
