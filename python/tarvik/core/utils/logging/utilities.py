"""The lines of the log, for handlers of one's own, and its times read back."""

import logging
from datetime import datetime, timezone as _timezone

from tarvik._core import TEXT_LOG_FILE_FORMAT
from tarvik._host import process_name

from .constants import (
    DEBUG_FORMATTER_FORMATS, ERROR_FORMATTER_FORMATS, FORMATTER_SEPARATOR, INFO_FORMATTER_FORMATS,
    TARVIK_LOG_RECORD_ATTRIBUTES,
)

__all__ = [
    "PreFormatter", "TimezoneFormatter", "construct_script_name", "debug_formatter", "error_formatter", "info_formatter",
]


def construct_script_name(postfix=""):
    """The name of this process's text file in a run folder: log_MainProcess_debug.txt for "_debug"."""
    return TEXT_LOG_FILE_FORMAT.format(process_name() + postfix)


class TimezoneFormatter(logging.Formatter):
    """A formatter of the standard library whose times are those of one zone: 2024-10-17 01:05:23.123+02:00"""

    def __init__(self, fmt=None, datefmt=None, style="%", timezone=_timezone.utc):
        super().__init__(fmt, datefmt, style)
        self.timezone = timezone

    def formatTime(self, record, datefmt=None):
        time = datetime.fromtimestamp(record.created, self.timezone)
        return time.strftime(datefmt) if datefmt else time.isoformat(" ", "milliseconds")

    @staticmethod
    def deformatTime(time, datefmt=None):
        """Reads such a time back. What a format leaves without an offset is local time."""
        return datetime.strptime(time, datefmt).astimezone() if datefmt else datetime.fromisoformat(time)


class PreFormatter(logging.Formatter):
    """Joins the fields of a line. What a record lacks, such as the robot, stays blank."""

    def __init__(self, format_parts, join_str, date_formatter):
        super().__init__(join_str.join(format_parts))
        self.formatTime = date_formatter.formatTime

    def format(self, record):
        for name in ("robot_id", *TARVIK_LOG_RECORD_ATTRIBUTES):
            vars(record).setdefault(name, "")
        return super().format(record)


def _lines_of(fields, timezone):
    return PreFormatter(fields, FORMATTER_SEPARATOR, TimezoneFormatter(timezone=timezone))


def info_formatter(timezone):
    """Lines as on the standard output: handler.setFormatter(info_formatter(timezone.utc))"""
    return _lines_of(INFO_FORMATTER_FORMATS, timezone)


def error_formatter(timezone):
    """Lines as on the standard error."""
    return _lines_of(ERROR_FORMATTER_FORMATS, timezone)


def debug_formatter(timezone):
    """Lines as in the debug file."""
    return _lines_of(DEBUG_FORMATTER_FORMATS, timezone)
