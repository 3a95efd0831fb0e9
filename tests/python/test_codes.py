import subprocess

import numpy
import pytest

from tarvik.modules.codes import CodeData, CodesExtractor, CzechQRInvoiceDecoder, ZBarSymbol


def page_with(text):
    """A white page with the code on it."""
    lines = subprocess.run(["qrencode", "-t", "ASCII", "-m", "4", text], capture_output=True, text=True, check=True)
    cells = numpy.array([[c == "#" for c in line[::2]] for line in lines.stdout.splitlines()])
    grey = numpy.where(numpy.kron(cells, numpy.ones((5, 5))), 0, 255).astype(numpy.uint8)
    return numpy.repeat(grey[:, :, None], 3, axis=2)


def test_payment_codes():
    extractor = CodesExtractor([page_with("SPD*1.0*AM:480.50*CC:CZK"), numpy.full((50, 50, 3), 255, numpy.uint8)])
    [code] = extractor.qr_codes()
    payment = CzechQRInvoiceDecoder().decode(code)
    assert code.type == ZBarSymbol.QRCODE.name and payment.currency == "CZK" and str(payment.total_amount) == "480.50"
    assert extractor.bar_codes() == [] and extractor.qr_codes(page=1) == []
    with pytest.raises(IndexError):
        extractor.qr_codes(page=2)


def test_what_is_no_payment():
    decoder, code = CzechQRInvoiceDecoder(), CodeData(text="ABC", type="QRCODE")
    with pytest.raises(ValueError, match="Unsupported type of QR invoice-payment: 'ABC'"):
        decoder.decode(code)
    assert decoder.decode(code, ignore_exception=True) is None
    with pytest.raises(TypeError, match="Unsupported type"):
        CodesExtractor("file.pdf")
