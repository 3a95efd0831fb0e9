import json

import pytest

import tarvik
from tarvik.actions.windows_run import (
    ConfigWinRunActions, WinRunCloseAllOpenWindows, WinRunCopyFile, WinRunCopyFileContentIntoClipboard,
    WinRunCopyFileIntoClipboard, WinRunCopyValueIntoClipboard, WinRunCreateDirectory, WinRunExecutionHandler,
    WinRunInvokePowerShellScript, WinRunMoveFile, WinRunOpenExplorer, WinRunPasteFileFromClipboard, WinRunRemoveFile,
    WinRunStopProcess,
)
from tarvik.actions.windows_run.base import BaseWinRunAction
from tarvik.core.utils.global_context import GlobalContext


@pytest.mark.parametrize("action, command", [
    (WinRunOpenExplorer("c:/", "Users", "jane"), r'explorer "c:\Users\jane"'),
    (WinRunRemoveFile("c:/a/*.txt"), r"Remove-Item c:\a\*.txt"),
    (WinRunRemoveFile("c:/My Files", recursive=True), r"Get-ChildItem -Path 'c:\My Files' -Recurse | Remove-Item"),
    (WinRunRemoveFile("c:/a; $(calc)'"), r"Remove-Item 'c:\a; $(calc)'''"),
    (WinRunStopProcess("notepad", "notepad", "explorer", restart_explorer=True, force=True),
     "Get-Process notepad,explorer | Stop-Process -Force"),
    (WinRunCloseAllOpenWindows(force=True),
     "$wnd = (New-Object -comObject Shell.Application).Windows(); while($wnd.Count -ne 0) { $wnd | Foreach-Object "
     '{$_.quit()}};(Get-Process | Where-Object {$_.MainWindowTitle -ne ""} | Stop-Process -Force)'),
    (WinRunCreateDirectory("c:/", "Users", "jane", open_after=True),
     r'If(-not (Test-Path c:\Users\jane)) {New-Item c:\Users\jane -ItemType "Directory"};explorer "c:\Users\jane"'),
    (WinRunMoveFile("c:/a", "d:/b", create_output_directory=True),
     r'If(-not (Test-Path d:\b)) {New-Item d:\b -ItemType "Directory"};Move-Item -Path "c:\a" -Destination "d:\b"'),
    (WinRunCopyFile("c:/path/file.pdf", "c:/path/folder", force=True),
     r'Copy-Item -Path "c:\path\file.pdf" -Destination "c:\path\folder" -Force'),
    (WinRunCopyFileIntoClipboard("c:/$env.pdf"), r'Set-Clipboard -Path "c:\`$env.pdf"'),
    (WinRunPasteFileFromClipboard("c:/in"), r'Get-Clipboard -Format FileDropList | Copy-Item -Destination "c:\in"'),
    (WinRunCopyValueIntoClipboard('costs $5\n"at `once"'), 'Set-Clipboard -Value "costs `$5`n`"at ``once`""'),
    (WinRunCopyFileContentIntoClipboard("c:/a.txt"), r'Get-Content "c:\a.txt" | Set-Clipboard'),
    (WinRunInvokePowerShellScript("c:/a.ps1"), 'Get-Content -Encoding "UTF8" "c:/a.ps1" | Invoke-Expression'),
], ids=lambda value: type(value).__name__)
def test_commands_mean_exactly_what_they_were_given(action, command):
    assert action.command == command


def test_scripts_bring_actions_and_executors_of_their_own():
    class Beep(BaseWinRunAction):
        command = "[console]::beep()"

    class Noted(WinRunExecutionHandler):
        def __call__(self, service_factory):
            noted.append((self.command, self.config.timeout, service_factory.robot_id))

    noted = []
    robot = tarvik.create_static_robot(global_context=GlobalContext.new())
    Beep(config=ConfigWinRunActions(timeout=3))(robot, executor=Noted)
    assert noted == [("[console]::beep()", 3, robot.robot_id)]
    with pytest.raises(TypeError, match="Cannot execute commands using subprocess module by"):
        Beep()(robot)
    with pytest.raises(ValueError, match="No path supplied"):
        WinRunOpenExplorer()
    GlobalContext.clear()


def test_a_desktop_robot_starts_a_process(script, display):
    (script.folder / "powershell").write_text("#!/usr/bin/python3\nimport json, sys\njson.dump(sys.argv[1:], open('given', 'w'))")
    (script.folder / "powershell").chmod(0o755)
    run = script("""
        import os, time
        import tarvik
        from tarvik.actions.windows_run import ConfigWinRunActions, WinRunCopyValueIntoClipboard

        os.environ["PATH"] = os.getcwd() + ":" + os.environ["PATH"]
        tarvik.init_logging("run")
        tarvik.get_logger().setLevel("DEBUG")
        robot = tarvik.create_desktop_robot()
        hidden = ConfigWinRunActions(sensitive_data=True, process_args=["more"])
        WinRunCopyValueIntoClipboard("hunter2", config=hidden, script_name="copy")(robot)
        while not os.path.exists("given") or not os.path.getsize("given"):
            time.sleep(0.1)
        robot.close()
    """, DISPLAY=display)
    first, command, last = json.loads((script.folder / "given").read_text())
    assert (first, last) == ("/c", "more") and command.startswith('Get-Content -Encoding "UTF8" "') and "copy.ps1" in command
    assert "hunter2" not in run.out + run.err + (script.folder / "run/log_MainProcess_debug.txt").read_text()
