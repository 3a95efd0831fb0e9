from typing import Generic

from tarvik._powershell import run_as_process, run_in_dialog
from tarvik.core.actions.base import Result


class WinRunExecutionHandler(Generic[Result]):
    """Runs one PowerShell command on the machine of a robot."""

    def __init__(self, command, config):
        self.command = command
        self.config = config

    def __call__(self, service_factory) -> Result:
        raise NotImplementedError(f"{type(self).__name__} does not say how to run a command")


class PSWinRunExecutor(WinRunExecutionHandler):
    """Types the command into the Run dialog."""

    def __call__(self, service_factory):
        run_in_dialog(service_factory, self.command, self.config)


class PSSubprocessExecutor(WinRunExecutionHandler):
    """Starts the command as a process of this machine, and gives its number."""

    def __call__(self, service_factory):
        return run_as_process(service_factory, self.command, self.config)
