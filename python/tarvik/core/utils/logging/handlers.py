"""Handlers and filters of the run's log, also for loggers of one's own."""

import logging

from tarvik._core.logging import ImageBufferHandler, ImageHandler, TextBufferHandler, serialize_record
from tarvik.core.constants.utils_constants import LoggingConstants

__all__ = [
    "ImageBufferHandler", "ImageHandler", "ImageMessageFilter", "JSONSerializedStreamHandler", "OnlyLevelFilter",
    "TextBufferHandler",
]


class OnlyLevelFilter(logging.Filter):
    """Passes records of the given levels only."""

    def __init__(self, levels):
        super().__init__()
        self.levels = levels

    def filter(self, record):
        return record.levelno in self.levels


class ImageMessageFilter(logging.Filter):
    """Passes records without a picture."""

    def filter(self, record):
        return not hasattr(record, "image")


class JSONSerializedStreamHandler(logging.StreamHandler):
    """Writes records for the program that started the script: one line of JSON each, between two markers."""

    def serialize_record(self, record):
        return serialize_record(record)

    def emit(self, record):
        try:
            self.stream.write(LoggingConstants.MSG_PREFIX + self.serialize_record(record) + LoggingConstants.MSG_SUFFIX
                              + self.terminator)
            self.flush()
        except Exception:
            self.handleError(record)
