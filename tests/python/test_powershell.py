from pathlib import PureWindowsPath
from types import SimpleNamespace

import pytest

from tarvik.modules.powershell import ShellCommands
from tarvik.modules.powershell.factory import PowerShellCommandsFactory, convert_command


def test_exported_scripts_find_their_names():
    path = PureWindowsPath(r"\\tsclient\share") / "a.pdf"
    command = PowerShellCommandsFactory.copy_file(source_path=path, destination_path="c:/new")
    assert convert_command(command) == r'powershell /c "Copy-Item -Path \"\\tsclient\share\a.pdf\" -Destination \"c:\new\""'


def test_commands_go_to_the_robot_with_the_given_options():
    started = []
    robot = SimpleNamespace(
        start_process=lambda name, **options: started.append((name, options)),
        device_specs=SimpleNamespace(shared_folder=SimpleNamespace(path=None)),
        remote_shared_folder=lambda local_path=None: r"\\tsclient\share")
    commands = ShellCommands(robot, timeout=5, use_likely_area=False)
    assert commands.open_explorer("c:/", PureWindowsPath("Users")).stop_process("notepad", force=False) is commands
    commands.execute()
    assert started == [(r'powershell /c "explorer \"c:\Users\";Get-Process notepad | Stop-Process"',
                        {"timeout": 5, "use_likely_area": False})]
    with pytest.raises(RuntimeError, match="Cannot access share_folder"):
        commands.create_and_copy_powershell_script("dir", "list")
    with pytest.warns(DeprecationWarning, match=r"use remote_shared_folder\(\) from RDPRobot"):
        assert commands.get_shared_folder_path() == r"\\tsclient\share"
