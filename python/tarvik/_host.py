"""What the runtime asks of the interpreter that runs it."""

import contextvars
import os
import sys
import time
import warnings

_ordinary_sleep = time.sleep  # a host may put its own in its place

# What sleeps in this thread and in copies of its context; its `set` puts in another function.
tarvik_sleep_context = contextvars.ContextVar("tarvik_sleep_context", default=_ordinary_sleep)


def sleep(seconds):
    """False leaves the ordinary sleep to the runtime, which needs no interpreter for it."""
    function = tarvik_sleep_context.get()
    if function is _ordinary_sleep:
        return False
    function(max(seconds, 0.0))
    return True


def script_name():
    file = getattr(sys.modules.get("__main__"), "__file__", None) or ""
    return os.fsencode(os.path.basename(file)).decode("utf-8", "replace")  # whatever the system's encoding is


def process_name():
    processes = sys.modules.get("multiprocessing.process")
    return processes.current_process().name if processes else "MainProcess"


def interpreter_version():
    return sys.version


def warn(message, deprecated):
    """Names the line of the script, not one of this package."""
    level, frame = 2, sys._getframe().f_back
    while frame and frame.f_globals.get("__name__", "").partition(".")[0] == "tarvik":
        level, frame = level + 1, frame.f_back
    warnings.warn(message, DeprecationWarning if deprecated else UserWarning, stacklevel=level)


def log_opened(levels):
    from .core.utils.logging import bridge

    bridge.log_opened(levels)


def _prefect():
    """The orchestrator's package where it runs this process. Importing it for nothing would cost seconds."""
    if "prefect" not in sys.modules and not any(name.startswith("PREFECT__") for name in os.environ):
        return None
    try:
        import prefect
        return prefect
    except ImportError:
        return None


def orchestrator_version():
    prefect = _prefect()
    if prefect:
        return str(prefect.__version__)
    from importlib import metadata

    try:
        return metadata.version("prefect")
    except metadata.PackageNotFoundError:
        return ""


def _of_flow_run(attribute, key):
    prefect = _prefect()
    if not prefect:
        return ""
    try:
        from prefect.runtime import flow_run
        return str(getattr(flow_run, attribute) or "")
    except (ImportError, AttributeError):  # versions before 2
        context = getattr(prefect, "context", None)
        return str(context.get(key) or "") if hasattr(context, "get") else ""


def flow_run_id():
    return _of_flow_run("id", "flow_run_id")


def flow_run_name():
    return _of_flow_run("flow_name", "flow_name")


def orchestrator_handlers():
    from prefect import get_run_logger

    logger = get_run_logger()
    return list(getattr(logger, "logger", logger).handlers)
