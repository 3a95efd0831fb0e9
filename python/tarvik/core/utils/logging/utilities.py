"""Times of the log, written and read back."""

import logging
from datetime import datetime, timezone as _timezone

__all__ = ["TimezoneFormatter"]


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
