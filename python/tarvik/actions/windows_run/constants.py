"""The PowerShell commands. Values come in as `quoted` and `word` of this package leave them, never as they are."""

EXPLORER_OPEN = 'explorer "{0!s}"'
POWERSHELL_BASE = 'powershell /c "{0}"'
FLAG_FORCE = " -Force"
FLAG_RECURSE = " -Recurse"
REMOVE_FILE = "Remove-Item {0!s}"
REMOVE_FILE_RECURSIVE = "Get-ChildItem -Path {0!s} -Recurse | Remove-Item"
STOP_PROCESS = "Get-Process {0!s} | Stop-Process{1}"
CLOSE_OPEN_EXPLORER_WINDOWS = (
    "$wnd = (New-Object -comObject Shell.Application).Windows(); "
    "while($wnd.Count -ne 0) {{ $wnd | Foreach-Object {{$_.quit()}}}}"
)
CLOSE_OPEN_PROCESS_WINDOWS = '(Get-Process | Where-Object {{$_.MainWindowTitle -ne ""}} | Stop-Process{0})'
CLOSE_ALL_OPEN_WINDOWS = CLOSE_OPEN_EXPLORER_WINDOWS + ";" + CLOSE_OPEN_PROCESS_WINDOWS
CREATE_DIRECTORY = 'If(-not (Test-Path {0!s})) {{New-Item {0!s} -ItemType "Directory"}}'
MOVE_PATH = 'Move-Item -Path "{0!s}" -Destination "{1!s}"{2}'
COPY_FILE = 'Copy-Item -Path "{0!s}" -Destination "{1!s}"{2}{3}'
COPY_FILE_CONTENT_TO_CLIPBOARD = 'Get-Content "{0!s}" | Set-Clipboard'
COPY_VALUE_TO_CLIPBOARD = 'Set-Clipboard -Value "{0!s}"'
COPY_CLIPBOARD_FILE = 'Set-Clipboard -Path "{0!s}"'
PASTE_CLIPBOARD_FILE = 'Get-Clipboard -Format FileDropList | Copy-Item -Destination "{0!s}"'
INVOKE_POWERSHELL_SCRIPT = 'Get-Content -Encoding "UTF8" "{0!s}" | Invoke-Expression'
