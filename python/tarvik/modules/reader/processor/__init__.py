"""The steps of the invoice reader, each for use on its own."""

from tarvik._invoice import (
    CloudProcessor, ISDOCProcessor, ManualProcessor, PostProcessor, ProcessorNames, QRCodeProcessor,
)

__all__ = ["CloudProcessor", "ManualProcessor", "PostProcessor", "ISDOCProcessor", "QRCodeProcessor", "ProcessorNames"]
