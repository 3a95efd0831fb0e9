"""The log of a run: texts and pictures in a folder of its own, and what the user sees on the console."""

from tarvik._core import init_logging, stop_logging
from tarvik._core.logging import Image, LoggingContext, log_prefect_markdown_text

from .loggers import TarvikLoggerAdapter, disable_logger, get_logger, get_logger_advanced

__all__ = [
    "Image", "LoggingContext", "TarvikLoggerAdapter", "disable_logger", "get_logger", "get_logger_advanced",
    "init_logging", "log_prefect_markdown_text", "stop_logging",
]
