from .base import TarvikException

__all__ = ["ChildProcessNotAliveError", "ChildProcessConnectionError", "ChildProcessRunnerError"]


class ChildProcessNotAliveError(TarvikException, ChildProcessError):
    """A capture process that should run does not."""


class ChildProcessConnectionError(TarvikException, ChildProcessError):
    """The connection to a capture process is lost."""


class ChildProcessRunnerError(TarvikException, ChildProcessError):
    """A capture process reported a failure of its own."""
