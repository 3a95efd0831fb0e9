"""Loggers of the standard library that share one tree with the runtime's own.

What a script logs goes to the runtime, which alone writes files, pictures and the console. What the runtime
logs goes to the handlers that a script adds to its loggers, up to the root: `logging.basicConfig` counts.
"""

import logging
from contextlib import contextmanager
from functools import cache

from tarvik._containers import owned
from tarvik._core import Secret
from tarvik._core import logging as _runtime

from .bridge import Forwarder, is_ours, our_loggers

__all__ = ["TarvikLoggerAdapter", "disable_logger", "get_logger", "get_logger_advanced", "get_simple_logger"]

VERBOSE = 5


def _shared(name):
    return property(lambda self: getattr(self.runtime, name), lambda self, value: setattr(self.runtime, name, value))


def _masked(value):
    return repr(value) if isinstance(value, Secret) else value


class Logger(logging.Logger):
    """A logger of the standard library. Its level and switches also count for what the runtime logs."""

    level = _shared("level")
    disabled = _shared("disabled")
    propagate = _shared("propagate")

    def getEffectiveLevel(self):
        return self.runtime.chosen_level() or self.root.level

    def isEnabledFor(self, level):
        return level > self.manager.disable and level >= self.getEffectiveLevel() and not self.disabled

    @property
    def handlers(self):
        return owned(self._handlers, self, "handlers")  # some clear the list in place of removing a handler

    @handlers.setter
    def handlers(self, handlers):
        # `logging.config` clears all handlers. What scripts log must reach the run's log all the same.
        handlers = [*handlers, *(own for own in self._handlers if isinstance(own, Forwarder) and own not in handlers)]
        before, self._handlers = self._handlers, handlers
        for handler in before:
            if handler not in handlers:
                self.runtime.remove_handler(handler)
        for handler in handlers:
            if handler not in before and not isinstance(handler, Forwarder):
                self.runtime.add_handler(handler)

    def addHandler(self, handler):
        if isinstance(handler, _runtime.LogHandler):
            self.runtime.add_handler(handler)
        else:
            super().addHandler(handler)

    def removeHandler(self, handler):
        super().removeHandler(handler)
        self.runtime.remove_handler(handler)

    def makeRecord(self, *args, **keywords):
        record = super().makeRecord(*args, **keywords)
        record.msg = _masked(record.msg)
        if isinstance(record.args, dict):
            record.args = {name: _masked(value) for name, value in record.args.items()}
        elif record.args:
            record.args = tuple(map(_masked, record.args))
        return record


class RootLogger(Logger, logging.RootLogger):
    """The logger above those of all packages. With the level 0 it lets everything pass."""

    @property
    def level(self):
        return self._level

    @level.setter
    def level(self, level):
        self._level = level
        self.runtime.level = level or 1  # there, 0 leaves the choice to the parent


@cache
def _own_class(theirs):
    own = RootLogger if issubclass(theirs, logging.RootLogger) else Logger
    if theirs in own.__mro__:
        return own
    return type(theirs.__name__, (own, theirs), {})  # of another package, by logging.setLoggerClass


def _adopt(logger):
    """Makes it one of ours, with what was set on it before."""
    before = dict(vars(logger))
    logger.runtime = _runtime.runtime_logger("" if logger is logging.root else logger.name)
    logger._handlers = []
    logger.__class__ = _own_class(type(logger))
    logger.level = before["level"] or logger.runtime.level
    if before["disabled"]:
        logger.disabled = True
    logger.propagate = before["propagate"] and logger.propagate
    logger.handlers = before["handlers"]


def _new_logger(name):
    logger = logging.getLoggerClass()(name)
    if is_ours(logger):
        _adopt(logger)
    return logger


# So that also `logging.getLogger("tarvik.core").setLevel(...)` counts for what the runtime logs.
logging.root.manager.loggerClass = _new_logger
for _logger in (logging.root, *our_loggers()):
    _adopt(_logger)
_TARVIK = logging.getLogger("tarvik")
_TARVIK.addHandler(Forwarder())
logging.addLevelName(VERBOSE, "VERBOSE")


def get_logger(name=None):
    """The logger "tarvik.<name>" of the run's log, or "tarvik" itself without a name.

    It is a logger of the standard library:

        logger = get_logger("invoices")
        logger.info("%d invoices found", len(invoices))
    """
    if not name:
        return _TARVIK
    return logging.getLogger(name if name.startswith("tarvik.") else "tarvik." + name)


def get_logger_advanced(name, robot_id=""):
    """A logger whose calls also take a picture and data: `logger.info("Found", image=screen, data=boxes)`."""
    return TarvikLoggerAdapter(get_logger(name), robot_id)


def get_simple_logger():
    """The logger "tarvik.simple", which prints on the console also where no log is open."""
    _runtime.start_simple_logger()
    return get_logger("simple")


@contextmanager
def disable_logger(name):
    """Silences a logger for a `with` block."""
    silence = _runtime.DisabledLogger(get_logger(name).runtime)
    try:
        yield
    finally:
        del silence


class TarvikLoggerAdapter(logging.LoggerAdapter):
    """A logger that stamps a robot's id on every record and takes a picture and data.

    `image` is a picture or an `Image` with drawings and goes to the run's image logs; `data` is printed below
    the message, one element a line.
    """

    def __init__(self, logger, robot_id=""):
        super().__init__(logger, {"robot_id": robot_id})

    def attach_robot_id(self, robot_id):
        self.extra["robot_id"] = robot_id
        return self

    def log(self, level, msg, *args, image=None, data=None, stacklevel=1, **keywords):
        if not self.isEnabledFor(level):
            return
        extra = dict(self.extra)
        added = ""
        if _runtime.is_picture(image):
            extra[_runtime.IMAGE_KEY] = image
            added += _runtime.MSG_TO_ADD_IF_IMAGE
        if len(data) if hasattr(data, "__len__") else data:
            from pprint import pformat

            added += "\n" + pformat(data, indent=2, width=1)
        message = str(_masked(msg)) + (added.replace("%", "%%") if args else added)
        keywords["extra"] = extra
        self.logger.log(level, message, *args, stacklevel=stacklevel + 1, **keywords)
