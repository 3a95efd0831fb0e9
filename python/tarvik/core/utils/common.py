"""Small things that many scripts need."""

import copy
import functools
import weakref
from collections import OrderedDict

from tarvik._core import (
    FPSWaitingHelper, WarningCalledOnce, extract_text_from_html, hash_blake2s, tarvik_sleep, validate_url,
    wait_for_conditions,
)
from tarvik._core.logging import BaseContextSetter
from tarvik._host import tarvik_sleep_context

from .logging.loggers import get_simple_logger

__all__ = [
    "BaseContextSetter", "FPSWaitingHelper", "LimitedSizeDict", "WarningCalledOnce", "command_wrapper",
    "extract_text_from_html", "get_simple_logger", "hash_blake2s", "tarvik_sleep", "tarvik_sleep_context",
    "validate_url", "wait_for_conditions", "weak_lru",
]


def command_wrapper(method=None):
    """Logs the start and end of a method on its object's `logger`; a failed assertion names the class."""
    if method is None:
        return command_wrapper

    @functools.wraps(method)
    def call(self, *args, **keywords):
        name = type(self).__name__
        self.logger.debug("[COMMAND] [start] %s", name)
        try:
            result = method(self, *args, **keywords)
        except AssertionError as error:
            error.args = (f"{name}: {error.args[0] if error.args else ''}", *error.args[1:])
            raise
        self.logger.debug("[COMMAND] [finished] %s", name)
        return result

    return call


class LimitedSizeDict(OrderedDict):
    """A dict that drops its oldest entry when there are more than `max_size`.

    Reading `entries[key]` makes an entry the newest; `entries.get(key)` leaves the order alone.
    """

    def __init__(self, max_size=1):
        super().__init__()
        self.max_size = max_size

    def __setitem__(self, key, value):
        super().__setitem__(key, value)
        if len(self) > self.max_size:
            self.popitem(last=False)

    def __getitem__(self, key):
        value = super().__getitem__(key)
        self.move_to_end(key)
        return value

    def copy(self):
        return copy.copy(self)


def weak_lru(maxsize=128, typed=False):
    """Remembers a method's latest results for each object, without keeping the object alive.

        @weak_lru(maxsize=16)
        def boxes(self, page): ...
    """
    if callable(maxsize):  # used without brackets
        return weak_lru()(maxsize)

    def remember(method):
        @functools.lru_cache(maxsize, typed)
        def result(reference, *args, **keywords):
            return method(reference(), *args, **keywords)

        @functools.wraps(method)
        def call(self, *args, **keywords):
            return result(weakref.ref(self), *args, **keywords)

        return call

    return remember
