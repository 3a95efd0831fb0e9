import copy
import dataclasses
import datetime
import decimal
import enum
import types

import numpy
import pytest

import tarvik
from test_pdf import write
from tarvik.core.utils.api_client import CloudClient, CloudClientOptions
from tarvik.core.utils.api_client.schemas.invoice import DocumentInvoiceV2, InvoiceDataV2
from tarvik.modules.reader import (
    InvoiceAddress, InvoiceBankAccount, InvoiceCustomer, InvoiceData, InvoiceField, InvoiceItem, InvoiceTotals,
    InvoiceVendor, Language, LocalBankAccount, NullField, ReaderConfig,
)
from tarvik.modules.pdf import create_pdf_robot
from tarvik.modules.reader import InvoiceReader, OrderNumberFormats, QRData
from tarvik.modules.reader.processor import CloudProcessor, ISDOCProcessor, PostProcessor, ProcessorNames
from tarvik.modules.reader.processor.utils import create_invoice_field, normalize_text


def invoice():
    return InvoiceData(
        language=Language.CZ,
        vendor=InvoiceVendor(name=InvoiceField("Acme", tarvik.BoundBox(1, 2, 3, 4), 0),
                             address=InvoiceField(InvoiceAddress(city="Brno"))),
        due_date=InvoiceField(datetime.date(2026, 3, 1)),
        primary_total=InvoiceTotals(total_amount=InvoiceField(decimal.Decimal("100.00")), currency=InvoiceField("CZK")),
        bank_accounts=[InvoiceBankAccount(iban=InvoiceField("CZ12"))],
        items=[InvoiceItem(index=0, tags=[InvoiceField("bolts")])])


def test_an_invoice_is_a_dataclass():
    plain = dataclasses.asdict(invoice())
    assert plain["language"] is Language.CZ and isinstance(Language.CZ, enum.Enum)
    assert list(plain["vendor"]["name"]) == ["value", "bound_box", "page_index"]
    assert plain["vendor"]["name"] == {"value": "Acme", "bound_box": tarvik.BoundBox(1, 2, 3, 4), "page_index": 0}
    assert plain["vendor"]["address"]["value"]["city"] == "Brno"
    assert plain["due_date"]["value"] == datetime.date(2026, 3, 1)
    assert str(plain["primary_total"]["total_amount"]["value"]) == "100.00"
    assert isinstance(plain["items"], list) and plain["items"][0]["tags"][0]["value"] == "bolts"
    assert plain["bank_accounts"][0]["local_account"]["bank_code"]["value"] is None
    plain["items"].append("mine")
    assert len(plain["items"]) == 2


def test_records_never_change():
    data = invoice()
    with pytest.raises(TypeError, match="immutable"):
        data.due_date = NullField
    with pytest.raises(TypeError, match="immutable"):
        data.items.append(data.items[0])
    assert len(data.items) == 1 and copy.deepcopy(data) == data
    totals = data.primary_total.copy_with_updates(currency=InvoiceField("EUR"))
    assert totals.currency.value == "EUR" and data.primary_total.currency.value == "CZK"
    with pytest.raises(ValueError, match="curency"):
        totals.copy_with_updates(curency=NullField)


def test_merge_and_columns():
    merged = InvoiceData(invoice_id=InvoiceField("7")) | invoice()
    assert merged.invoice_id.value == "7" and merged.vendor.name.value == "Acme"
    assert (merged | None) == merged and InvoiceCustomer() | None == InvoiceCustomer()
    row = merged.to_dict()
    assert len(row) == 49 and row["primary_total_amount"] == 100.0 and row["due_date"] == "2026-03-01"
    with pytest.warns(UserWarning, match="using vendor_name is deprecated, use vendor.name instead"):
        assert merged.vendor_name.value == "Acme"


def test_accounts_are_known_by_their_numbers():
    account = LocalBankAccount.from_acc_number("12-3456789012/0100")
    placed = LocalBankAccount(InvoiceField("0100", tarvik.BoundBox(1, 2, 3, 4), 0), InvoiceField("3456789012"),
                              InvoiceField("12"))
    assert account == placed and len({account, placed}) == 1


def test_small_functions():
    assert not NullField and InvoiceField("") and not create_invoice_field("", tarvik.BoundBox(1, 2, 3, 4), 3)
    assert create_invoice_field("", tarvik.BoundBox(1, 2, 3, 4), 3) == NullField
    assert normalize_text("Účet CZK") == "ucet czk" and normalize_text("Účet CZK", remove_spaces=True) == "ucetczk"


def test_items_are_tagged():
    processor = PostProcessor(ReaderConfig(item_identifiers={"steel": {"Bolt"}}))
    data = InvoiceData(items=[InvoiceItem(index=0, description=InvoiceField("Bolt M8"))])
    item = processor.process(None, {"merged": data}).items[0]
    assert (item.identifier.value, [tag.value for tag in item.tags]) == ("Bolt", ["steel"])
    items, changed = PostProcessor.find_items_identifier(data.items, {"bolt", "bolt M8"})
    assert changed and items[0].identifier.value == "bolt M8"
    with pytest.raises(ValueError, match="exactly one invoice-data"):
        processor.process(None, {})


def test_reader(tmp_path):
    robot = create_pdf_robot(write(tmp_path / "invoice.pdf", "Variable symbol 20260017"))
    config = ReaderConfig(document_language=Language.EN, order_number_formats=OrderNumberFormats.PREDEFINED_REGEX)
    answer = DocumentInvoiceV2(page_size=[], invoice_data=InvoiceDataV2(invoice_id={"value": "F7"}))
    reader = InvoiceReader(robot, config)
    with pytest.warns(UserWarning, match="Providing isdoc_file is deprecated"):
        invoice = reader.parse(answer, isdoc_file="invoice.isdoc")
    assert (invoice.invoice_id.value, invoice.variable_symbol.value) == ("F7", "20260017")
    assert invoice == reader.invoice_data and invoice.to_dict()["language"] == "en"
    assert repr(QRData(robot).extract()) == "<QRData {} />"
    robot.close()


def test_cloud_processor_takes_drawn_pages(tmp_path):
    processor = CloudProcessor(ReaderConfig(), CloudClient(CloudClientOptions(
        host="http://127.0.0.1:9", client_id="a", api_key="b", token_folder=tmp_path)))
    processor.offline_cloud_data = DocumentInvoiceV2(
        page_size=[{"x_min": 0, "y_min": 0, "x_max": 8, "y_max": 10, "page_index": 0}],
        invoice_data={"invoice_id": {"value": "F7", "bound_box": {
            "x_min": 1, "y_min": 1, "x_max": 2, "y_max": 2, "page_index": 0}}})
    document = types.SimpleNamespace(source_file="a.pdf", pages=[numpy.zeros((1000, 1600, 3), numpy.uint8)])
    invoice = processor.process(document, {ProcessorNames.LANGUAGE: InvoiceData(language=Language.PL)})
    assert invoice.language is Language.PL and invoice.invoice_id.bound_box.x_max == 400


def test_what_the_cloud_read():
    data = InvoiceDataV2(invoice_id={"value": "F7", "page_index": 0, "bound_box": {
        "x_min": 1, "y_min": 1, "x_max": 2, "y_max": 2, "page_index": 0}})
    invoice = InvoiceData.from_v2(data, Language.DE, {0: (100, 200)})
    assert invoice.invoice_id == InvoiceField("F7", tarvik.BoundBox(100, 200, 200, 400), 0)


def test_isdoc_file(tmp_path):
    (tmp_path / "a.isdoc").write_text("<Invoice><ID>F1</ID></Invoice>")
    processor = ISDOCProcessor(ReaderConfig())
    assert processor.process(None, {}) == InvoiceData()
    processor.isdoc_path = tmp_path / "a.isdoc"
    assert processor.process(None, {}).invoice_id.value == "F1"
