"""The steps of the invoice reader."""

from tarvik._invoice import PostProcessor, ProcessorNames

__all__ = ["PostProcessor", "ProcessorNames"]
