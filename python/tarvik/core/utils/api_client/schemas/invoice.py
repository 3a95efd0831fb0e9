"""What the invoice reader finds, each value with its place on the page."""

from tarvik._core import cloud as _cloud

__all__ = [
    "AddressDataV2", "DocumentInvoiceV2", "InvoiceAddressV2", "InvoiceBankAccountV2", "InvoiceDataV2",
    "InvoiceEntityV2", "InvoiceItemV2", "InvoiceTotalsV2", "InvoiceVendorV2", "LocalBankAccountV2", "PageBoundBox",
    "VatSubTotalsV2",
]

globals().update({name: getattr(_cloud, name) for name in __all__})
