import abc
import logging
from typing import Generic, TypeVar

from tarvik._codes import CzechQRInvoiceData

T = TypeVar("T")


class BaseCodeDecoder(abc.ABC, Generic[T]):
    """Makes something useful of the text of a code."""

    def __init__(self):
        self.logger = logging.getLogger(f"tarvik.modules.codes.{type(self).__name__}")

    @abc.abstractmethod
    def decode(self, code_data, ignore_exception=False) -> T:
        """None in place of an error when `ignore_exception` is set."""


class CzechQRInvoiceDecoder(BaseCodeDecoder[CzechQRInvoiceData | None]):
    def decode(self, code_data, ignore_exception=False):
        try:
            return CzechQRInvoiceData.parse(code_data.text)
        except (ValueError, KeyError) as error:
            if not ignore_exception:
                raise
            self.logger.warning("Ignoring QR code decoding. %s", error)
            return None
