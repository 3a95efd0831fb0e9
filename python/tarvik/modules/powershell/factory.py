from pathlib import PureWindowsPath
from typing import Union

from tarvik._powershell import PowerShellCommandsFactory, convert_command

ArgumentPath = Union[str, PureWindowsPath]
