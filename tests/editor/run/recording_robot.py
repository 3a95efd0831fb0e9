"""A robot that only remembers what it was told, and fails where a test wants it."""
import contextlib
import functools
import inspect
import linecache
import re
import sys
import types

import tarvik.modules.pdf  # which needs some of the modules below
from tarvik import BoundBox, DesktopRobot, RDPRobot, WebRobot
from tarvik_editor.support import generate_default_variables


def boxes_on_screen():
    boxes = [BoundBox(0, 0, 9, 9, text="Total 5"), BoundBox(0, 20, 9, 29, text="Total 7")]
    for box in boxes:
        box.regex_match = re.match(r"Total (\d)", box.text)
    return boxes


class Recorded:
    """Stands for what needs a mail server, Windows or the cloud, and tells how it was called."""

    def __init__(self, text):
        self.text = text

    def __repr__(self):
        return self.text

    def __getattr__(self, name):
        if name.startswith("__") or name == "value":  # which members of enumerations have
            raise AttributeError(name)
        return type(self)(f"{self.text}.{name}")

    def __iter__(self):
        return iter([type(self)(f"{self.text}[0]")])

    def __radd__(self, text):
        return text + self.text

    def __call__(self, *arguments, **named):
        given = [*map(repr, arguments), *(f"{name}={value!r}" for name, value in named.items())]
        called = type(self)(f"{self.text}({', '.join(given)})")
        for value in (*arguments, *named.values()):
            if isinstance(value, RecordingRobot):
                value.calls.append(called.text)
        return called


class RecordedModule(types.ModuleType):
    __path__ = []

    def __getattr__(self, name):
        if name.startswith("__"):
            raise AttributeError(name)
        return type("EmailClient", (Recorded,), {})(name) if name == "EmailClient" else Recorded(name)


for path in ("tarvik.actions", "tarvik.actions.windows_run", "tarvik.actions.email", "tarvik.modules.email",
             "tarvik.modules.email.extractor", "tarvik.actions.documents", "tarvik.actions.documents.reader"):
    sys.modules[path] = RecordedModule(path)


@functools.cache
def usual_arguments(method):
    """Those that a robot takes by itself; a script leaves them out."""
    return {argument.name: argument.default for robot in (DesktopRobot, WebRobot, RDPRobot) if hasattr(robot, method)
            for argument in inspect.signature(getattr(robot, method)).parameters.values()}


class RecordingRobot:
    def __init__(self):
        self.calls = []

    def __repr__(self):
        return "robot"

    @property
    def ser_fact(self):
        return Recorded("ser_fact")

    def __getattr__(self, name):
        if name.startswith("_"):
            raise AttributeError(name)

        def record(*arguments, **named):
            if name == "set_animation_timeout":
                return None
            usual = usual_arguments(name)
            given = {argument: value for argument, value in named.items() if value != usual[argument]}
            self.calls.append(f"{name}{arguments}{given}")
            if named.get("scroll_n_times") == 13:
                raise TimeoutError("nothing moves")
            return self._answer(name, arguments)
        return record

    def _answer(self, name, arguments):
        if name == "wait_for":
            return None if "Missing" in str(arguments) else boxes_on_screen()
        if name == "get_clipboard_text":
            return "copied"
        if name.startswith(("set_working", "add_mask")):
            return self._scope()
        return None

    @contextlib.contextmanager
    def _scope(self):
        yield
        self.calls.append("undone")


def new_variables():
    return generate_default_variables() | {"name": "Ann", "amount": 1234.5, "items": ["a", "b"], "left": 9}


def listed(variables):
    """What differs from one moment to the next is left out."""
    return {name: repr(value) for name, value in variables.items() if name not in generate_default_variables()}


def run_script(code, robot, variables):
    """The names of the failures of a script, as a host sees them."""
    module = {"__name__": "scenario"}
    linecache.cache["<script>"] = len(code), None, code.splitlines(True), "<script>"  # as of a file
    exec(compile(code, "<script>", "exec"), module)
    module["generate_default_variables"] = lambda: variables
    try:
        module["main"](robot)
    except ExceptionGroup as group:
        return [type(error).__name__ for error in group.exceptions]
    return []
