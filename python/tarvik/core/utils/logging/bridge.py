"""Where log records cross between the loggers of scripts and the runtime's own."""

import logging
import sys

from tarvik._core import logging as _runtime

STEP_ATTRIBUTES = ("step_name", "step_id", "step_run_id")

_KNOWN = {*vars(logging.makeLogRecord({})), *STEP_ATTRIBUTES, "message", "asctime", "robot_id", "image"}
_formatter = logging.Formatter()


def is_ours(named):
    """Whether a logger or record belongs to the tree below "tarvik"."""
    return named.name.partition(".")[0] == "tarvik"


def our_loggers():
    known = list(logging.root.manager.loggerDict.values())
    return [logger for logger in known if isinstance(logger, logging.Logger) and is_ours(logger)]


class Forwarder(logging.Handler):
    """Hands what scripts log to the runtime."""

    def createLock(self):
        self.lock = None  # the runtime has locks of its own, and two would wait for each other

    def emit(self, record):
        try:
            # A record of another tree comes here when somebody hands it to our logger's `handle`.
            runtime_logger = _runtime.runtime_logger(record.name if is_ours(record) else "tarvik")
            if runtime_logger.has_handlers():
                runtime_logger.handle(record)
            elif record.levelno >= logging.lastResort.level and not logging.root.handlers:
                logging.lastResort.handle(record)
        except Exception:
            self.handleError(record)


def trace_of(record):
    """The trace and stack below a record's message."""
    trace = record.exc_text or (_formatter.formatException(record.exc_info) if record.exc_info else "")
    return "\n".join(filter(None, (trace, record.stack_info)))


def extra_of(record):
    """What a script attached to a record besides the usual. What the runtime cannot hold is printed."""
    plain = (bool, int, float, str, type(None))
    return {name: value if isinstance(value, plain) else repr(value)
            for name, value in vars(record).items() if name not in _KNOWN}


def close_handler(handler):
    """The log closes, and with it the handlers that scripts added to its loggers."""
    for logger in our_loggers():
        logging.Logger.removeHandler(logger, handler)
    handler.close()


def log_opened(levels):
    """The levels of the new log count at once, and every record of the process names the running step."""
    for name, level in levels.items():
        logging.getLogger(name).setLevel(level)
    logger = logging.getLogger("tarvik")
    logger.setLevel(logger.level)  # makes all loggers forget what they knew of levels
    if not getattr(logging.getLogRecordFactory(), "names_steps", False):
        logging.setLogRecordFactory(_naming_steps(logging.getLogRecordFactory()))
    # Printed lines and log lines share the standard output, and keep their order only line by line.
    if hasattr(sys.stdout, "reconfigure"):
        sys.stdout.reconfigure(line_buffering=True)


def _naming_steps(make_record):
    def make(*args, **keywords):
        record = make_record(*args, **keywords)
        for name, value in zip(STEP_ATTRIBUTES, _runtime.current_step()):
            if not getattr(record, name, None):
                setattr(record, name, value)
        return record

    make.names_steps = True
    return make
