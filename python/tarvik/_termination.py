"""Lets SIGTERM end a script as Ctrl-C does: by an exception, so that it can clean up."""

import signal
import threading
import time
from contextlib import contextmanager

_asked = float("-inf")


def _end(number, frame):
    global _asked
    before, _asked = _asked, time.monotonic()
    if _asked - before > 1:  # `timeout` asks twice at once, and the second time must not end the cleaning up
        ending = SystemExit("Ended by SIGTERM")
        ending.is_by_signal = True  # and not what a piece of the user's code asks for, see RunContext of exported scripts
        raise ending


def _replace(expected, handler):
    # Only the main thread may, and what the script has set itself stays.
    if threading.current_thread() is threading.main_thread() and signal.getsignal(signal.SIGTERM) == expected:
        signal.signal(signal.SIGTERM, handler)


def end_by_exception():
    _replace(signal.SIG_DFL, _end)


def end_at_once():
    _replace(_end, signal.SIG_DFL)


@contextmanager
def ending_by_exception():
    end_by_exception()
    try:
        yield
    finally:
        end_at_once()
