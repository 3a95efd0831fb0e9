"""What stands on an invoice, with the place of every value."""

from tarvik._invoice import (
    InvoiceAddress, InvoiceBankAccount, InvoiceCustomer, InvoiceData, InvoiceField, InvoiceItem, InvoiceTotals,
    InvoiceVendor, Language, LocalBankAccount, NullField, ReaderConfig,
)

__all__ = [
    "InvoiceAddress", "InvoiceBankAccount", "InvoiceCustomer", "InvoiceData", "InvoiceField", "InvoiceItem",
    "InvoiceTotals", "InvoiceVendor", "Language", "LocalBankAccount", "NullField", "ReaderConfig",
]
