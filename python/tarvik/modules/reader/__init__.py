"""Reads invoices, with the place of every value:

    reader = InvoiceReader(create_pdf_robot("invoice.pdf"), ReaderConfig(document_language=Language.CZ))
    invoice = reader.parse()
    print(invoice.primary_total.total_amount.value, invoice.to_dict())
"""

from tarvik._invoice import (
    InvoiceAddress, InvoiceBankAccount, InvoiceCustomer, InvoiceData, InvoiceField, InvoiceItem, InvoiceReader,
    InvoiceTotals, InvoiceVendor, ISDOCProcessor, Language, LocalBankAccount, NullField, QRData, ReaderConfig,
)

from .formats import OrderNumberFormats

__all__ = [
    "InvoiceReader", "ReaderConfig", "OrderNumberFormats", "Language", "InvoiceData", "InvoiceField", "NullField",
    "InvoiceCustomer", "InvoiceVendor", "InvoiceTotals", "InvoiceItem", "InvoiceAddress", "InvoiceBankAccount",
    "LocalBankAccount", "ISDOCProcessor", "QRData",
]
