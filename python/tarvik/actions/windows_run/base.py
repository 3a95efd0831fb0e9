from tarvik._powershell import ConfigWinRunActions, command_as_script, command_from_a_script, is_remote_desktop
from tarvik.actions.base import DirectRobotAction

from .execution_handlers import PSSubprocessExecutor, PSWinRunExecutor


class BaseWinRunAction(DirectRobotAction):
    """One PowerShell command. With a `script_name` it runs from a file, and may have any length."""

    def __init__(self, *, config=None, script_name=""):
        super().__init__("win_run_actions")
        self.config = config or ConfigWinRunActions()
        self.script_name = script_name
        self.execution_handler = None

    @property
    def command(self):
        raise NotImplementedError(f"Command must be implemented in the {type(self).__name__} class")

    def __call__(self, robot, executor=None):
        """`executor` is the class that runs the command, else the usual one for such a robot."""
        self.execution_handler = executor
        super().__call__(robot)

    def execute(self, service_factory):
        command = self.command
        if self.script_name:
            command = command_as_script(service_factory, command, self.script_name)
        usual = PSWinRunExecutor if is_remote_desktop(service_factory) else PSSubprocessExecutor
        (self.execution_handler or usual)(command, self.config)(service_factory)
