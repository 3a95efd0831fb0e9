"""Commands for the Windows machine of a remote desktop."""

from .commands import ShellCommands
