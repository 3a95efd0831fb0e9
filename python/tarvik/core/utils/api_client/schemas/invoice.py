"""What the invoice reader finds, each value with its place on the page."""

from tarvik._core import cloud as _cloud

__all__ = [
    "AddressDataV2", "DocumentInvoiceV2", "FieldDataV2", "InvoiceAddressV2", "InvoiceBankAccountV2", "InvoiceDataV2",
    "InvoiceEntityV2", "InvoiceItemV2", "InvoiceTotalsV2", "InvoiceVendorV2", "LocalBankAccountV2", "PageBoundBox",
    "VatSubTotalsV2",
]

globals().update({name: getattr(_cloud, name) for name in __all__ if name != "FieldDataV2"})


class FieldDataV2:
    """One value and the place where it was read: FieldDataV2[str](value="A-17", page_index=0).

    There are fields of str, Decimal, date, bool and int.
    """

    def __class_getitem__(cls, kind):
        return getattr(_cloud, f"FieldDataV2[{kind.__name__}]")
