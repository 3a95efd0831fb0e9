"""Works with files, programs and windows of the Windows machine that a robot works on.

    WinRunCopyFile("C:/Reports/today.pdf", "D:/Archive", force=True)(robot)
"""

from tarvik._powershell import ConfigWinRunActions

from .commands import (
    WinRunCloseAllOpenWindows, WinRunCopyFile, WinRunCopyFileContentIntoClipboard, WinRunCopyFileIntoClipboard,
    WinRunCopyValueIntoClipboard, WinRunCreateDirectory, WinRunInvokePowerShellScript, WinRunMoveFile,
    WinRunOpenExplorer, WinRunPasteFileFromClipboard, WinRunRemoveFile, WinRunStopProcess,
)
from .execution_handlers import PSSubprocessExecutor, PSWinRunExecutor, WinRunExecutionHandler
