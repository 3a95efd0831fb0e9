from tarvik._powershell import powershell_literal as quoted
from tarvik._powershell import powershell_literal_word as word
from tarvik._powershell import windows_path

from . import constants
from .base import BaseWinRunAction


def _path(parts):
    if not parts:
        raise ValueError("No path supplied")
    return windows_path(*parts)


def _force(force):
    return constants.FLAG_FORCE if force else ""


class WinRunOpenExplorer(BaseWinRunAction):
    """Opens a folder in the Explorer. The path may come in parts."""

    def __init__(self, *path, config=None, script_name=""):
        super().__init__(config=config, script_name=script_name)
        self.path = _path(path)

    @property
    def command(self):
        return constants.EXPLORER_OPEN.format(quoted(self.path))


class WinRunRemoveFile(BaseWinRunAction):
    """Removes a file, or with `recursive` the content of a folder. Wildcards work."""

    def __init__(self, *path, recursive=False, config=None, script_name=""):
        super().__init__(config=config, script_name=script_name)
        self.path = _path(path)
        self.recursive = recursive

    @property
    def command(self):
        template = constants.REMOVE_FILE_RECURSIVE if self.recursive else constants.REMOVE_FILE
        return template.format(word(self.path))


class WinRunStopProcess(BaseWinRunAction):
    """Stops all processes of these names. Windows starts the Explorer again when it is stopped."""

    def __init__(self, *process_name, force=False, restart_explorer=False, config=None, script_name=""):
        super().__init__(config=config, script_name=script_name)
        if not process_name:
            raise ValueError("No process name supplied")
        self.names = list(dict.fromkeys([*process_name, *(["explorer"] if restart_explorer else [])]))
        self.force = force

    @property
    def command(self):
        return constants.STOP_PROCESS.format(",".join(map(word, self.names)), _force(self.force))


class WinRunCloseAllOpenWindows(BaseWinRunAction):
    """Closes every window."""

    def __init__(self, force=False, *, config=None, script_name=""):
        super().__init__(config=config, script_name=script_name)
        self.force = force

    @property
    def command(self):
        return constants.CLOSE_ALL_OPEN_WINDOWS.format(_force(self.force))


class WinRunCreateDirectory(BaseWinRunAction):
    """Makes a folder unless it is there."""

    def __init__(self, *path, open_after=False, config=None, script_name=""):
        super().__init__(config=config, script_name=script_name)
        self.path = _path(path)
        self.open_after = open_after

    @property
    def command(self):
        command = constants.CREATE_DIRECTORY.format(word(self.path))
        return command + ";" + constants.EXPLORER_OPEN.format(quoted(self.path)) if self.open_after else command


class WinRunMoveFile(BaseWinRunAction):
    """Moves a file or folder."""

    def __init__(self, source_path, destination_path, create_output_directory=False, force=False, *, config=None,
                 script_name=""):
        super().__init__(config=config, script_name=script_name)
        self.source_path = windows_path(source_path)
        self.destination_path = windows_path(destination_path)
        self.create_output_directory = create_output_directory
        self.force = force

    @property
    def command(self):
        create = constants.CREATE_DIRECTORY.format(word(self.destination_path)) + ";"
        move = constants.MOVE_PATH.format(quoted(self.source_path), quoted(self.destination_path), _force(self.force))
        return create + move if self.create_output_directory else move


class WinRunCopyFile(BaseWinRunAction):
    """Copies a file, or with `recursive` a folder."""

    def __init__(self, source_path, destination_path, recursive=False, force=False, *, config=None, script_name=""):
        super().__init__(config=config, script_name=script_name)
        self.source_path = windows_path(source_path)
        self.destination_path = windows_path(destination_path)
        self.recursive = recursive
        self.force = force

    @property
    def command(self):
        return constants.COPY_FILE.format(quoted(self.source_path), quoted(self.destination_path), _force(self.force),
                                          constants.FLAG_RECURSE if self.recursive else "")


class WinRunCopyFileIntoClipboard(BaseWinRunAction):
    """Puts a file on the clipboard of the Windows machine."""

    def __init__(self, file_path, *, config=None, script_name=""):
        super().__init__(config=config, script_name=script_name)
        self.file_path = windows_path(file_path)

    @property
    def command(self):
        return constants.COPY_CLIPBOARD_FILE.format(quoted(self.file_path))


class WinRunPasteFileFromClipboard(BaseWinRunAction):
    """Copies the files on the clipboard into a folder."""

    def __init__(self, destination_dir, create_destination_directory=False, *, config=None, script_name=""):
        super().__init__(config=config, script_name=script_name)
        self.destination_dir = windows_path(destination_dir)
        self.create_destination_directory = create_destination_directory

    @property
    def command(self):
        create = constants.CREATE_DIRECTORY.format(word(self.destination_dir)) + ";"
        paste = constants.PASTE_CLIPBOARD_FILE.format(quoted(self.destination_dir))
        return create + paste if self.create_destination_directory else paste


class WinRunCopyValueIntoClipboard(BaseWinRunAction):
    """Puts a text on the clipboard of the Windows machine."""

    def __init__(self, value, *, config=None, script_name=""):
        super().__init__(config=config, script_name=script_name)
        self.value = value

    @property
    def command(self):
        return constants.COPY_VALUE_TO_CLIPBOARD.format(quoted(self.value))


class WinRunCopyFileContentIntoClipboard(BaseWinRunAction):
    """Puts the content of a text file on the clipboard of the Windows machine."""

    def __init__(self, file_path, *, config=None, script_name=""):
        super().__init__(config=config, script_name=script_name)
        self.file_path = windows_path(file_path)

    @property
    def command(self):
        return constants.COPY_FILE_CONTENT_TO_CLIPBOARD.format(quoted(self.file_path))


class WinRunInvokePowerShellScript(BaseWinRunAction):
    """Runs a script that lies on the Windows machine, line by line."""

    def __init__(self, script_path, *, config=None, script_name=""):
        super().__init__(config=config, script_name=script_name)
        self.script_path = script_path

    @property
    def command(self):
        return constants.INVOKE_POWERSHELL_SCRIPT.format(quoted(str(self.script_path)))
