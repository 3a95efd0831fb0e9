"""Loggers of the standard library that share one tree with the runtime's own.

What a script logs goes to the runtime, which alone writes files, pictures and the console. What the runtime
logs goes to the handlers that a script adds to its loggers.
"""

import logging
import sys
from contextlib import contextmanager

from tarvik._core import Secret
from tarvik._core import logging as _runtime

__all__ = ["TarvikLoggerAdapter", "disable_logger", "get_logger", "get_logger_advanced", "get_simple_logger"]

VERBOSE = 5


def _shared(name):
    return property(lambda self: getattr(_runtime.runtime_logger(self.name), name),
                    lambda self, value: setattr(_runtime.runtime_logger(self.name), name, value))


def _masked(value):
    return repr(value) if isinstance(value, Secret) else value


class Logger(logging.Logger):
    """A logger of the standard library. Its level and switches also count for what the runtime logs."""

    level = _shared("level")
    disabled = _shared("disabled")
    propagate = _shared("propagate")

    def getEffectiveLevel(self):
        return _runtime.runtime_logger(self.name).chosen_level() or self.root.level

    def isEnabledFor(self, level):
        return not self.disabled and level > self.manager.disable and level >= self.getEffectiveLevel()

    def addHandler(self, handler):
        if not isinstance(handler, _runtime.LogHandler):
            super().addHandler(handler)
        _runtime.runtime_logger(self.name).add_handler(handler)

    def removeHandler(self, handler):
        super().removeHandler(handler)
        _runtime.runtime_logger(self.name).remove_handler(handler)

    def makeRecord(self, *args, **keywords):
        record = super().makeRecord(*args, **keywords)
        record.msg = _masked(record.msg)
        if isinstance(record.args, dict):
            record.args = {name: _masked(value) for name, value in record.args.items()}
        elif record.args:
            record.args = tuple(map(_masked, record.args))
        return record


def _adopted(logger):
    if type(logger) is logging.Logger:
        level, disabled = logger.__dict__.pop("level"), logger.__dict__.pop("disabled")
        propagate = logger.__dict__.pop("propagate")
        logger.__class__ = Logger
        logger.level = level or logger.level
        logger.disabled = disabled or logger.disabled
        logger.propagate = propagate and logger.propagate
    return logger


class _Forwarder(logging.Handler):
    """Hands what scripts log to the runtime."""

    def createLock(self):
        self.lock = None  # the runtime has locks of its own, and two would wait for each other

    def emit(self, record):
        try:
            if _runtime.runtime_logger(record.name).has_handlers():
                _runtime.forward_record(record)
            elif record.levelno >= logging.lastResort.level and not logging.root.handlers:
                logging.lastResort.handle(record)
        except Exception:
            self.handleError(record)


_ROOT = _adopted(logging.getLogger("tarvik"))
logging.Logger.addHandler(_ROOT, _Forwarder())
logging.addLevelName(VERBOSE, "VERBOSE")


def get_logger(name=None):
    """The logger "tarvik.<name>" of the run's log, or "tarvik" itself without a name.

    It is a logger of the standard library:

        logger = get_logger("invoices")
        logger.info("%d invoices found", len(invoices))
    """
    if not name:
        return _ROOT
    return _adopted(logging.getLogger(name if name.startswith("tarvik.") else "tarvik." + name))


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
    logger = get_logger(name)
    before, logger.disabled = logger.disabled, True
    try:
        yield
    finally:
        logger.disabled = before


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
        if isinstance(image, _runtime.Image) or type(image).__name__ == "ndarray":
            extra[_runtime.IMAGE_KEY] = image
            added += _runtime.MSG_TO_ADD_IF_IMAGE
        if len(data) if hasattr(data, "__len__") else data:
            from pprint import pformat

            added += "\n" + pformat(data, indent=2, width=1)
        message = str(_masked(msg)) + (added.replace("%", "%%") if args else added)
        keywords["extra"] = extra
        self.logger.log(level, message, *args, stacklevel=stacklevel + 1, **keywords)


def follow_log():
    """A log was opened: its levels count at once, and every record of the process names the running step."""
    _ROOT.setLevel(_ROOT.level)  # makes all loggers forget what they knew of levels
    _name_steps()
    # Printed lines and log lines share the standard output, and keep their order only line by line.
    if hasattr(sys.stdout, "reconfigure"):
        sys.stdout.reconfigure(line_buffering=True)


_steps_are_named = False


def _name_steps():
    global _steps_are_named
    if _steps_are_named:
        return
    _steps_are_named = True
    make_record = logging.getLogRecordFactory()

    def make_record_with_step(*args, **keywords):
        record = make_record(*args, **keywords)
        for name, value in zip(STEP_ATTRIBUTES, _runtime.current_step()):
            if not getattr(record, name, None):
                setattr(record, name, value)
        return record

    logging.setLogRecordFactory(make_record_with_step)


STEP_ATTRIBUTES = ("step_name", "step_id", "step_run_id")
_KNOWN = {*vars(logging.makeLogRecord({})), *STEP_ATTRIBUTES, "message", "asctime", "robot_id", "image"}
_FORMATTER = logging.Formatter()


def trace_of(record):
    """The trace and stack below a record's message."""
    trace = record.exc_text or (_FORMATTER.formatException(record.exc_info) if record.exc_info else "")
    return "\n".join(filter(None, (trace, record.stack_info)))


def extra_of(record):
    """What a script attached to a record besides the usual. What the runtime cannot hold is printed."""
    plain = (bool, int, float, str, type(None))
    return {name: value if isinstance(value, plain) else repr(value)
            for name, value in vars(record).items() if name not in _KNOWN}


def close_handler(handler):
    """The log closes, and with it the handlers of its loggers."""
    for logger in list(logging.Logger.manager.loggerDict.values()):
        if isinstance(logger, Logger) and handler in logger.handlers:
            logging.Logger.removeHandler(logger, handler)
    handler.close()
