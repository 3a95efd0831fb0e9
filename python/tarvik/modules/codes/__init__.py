"""QR codes and bar codes on the pages of documents:

    for code in CodesExtractor(robot).qr_codes(page=0):
        payment = CzechQRInvoiceDecoder().decode(code, ignore_exception=True)
"""

from tarvik._codes import CodeData, CzechQRInvoiceData, ZBarSymbol

from .decoders import BaseCodeDecoder, CzechQRInvoiceDecoder
from .extractor import CodesExtractor

__all__ = ["CodesExtractor", "BaseCodeDecoder", "ZBarSymbol", "CzechQRInvoiceDecoder", "CzechQRInvoiceData", "CodeData"]
