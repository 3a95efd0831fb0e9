"""A robot that only remembers what it was told, and fails where a test wants it."""
import contextlib
import functools
import inspect
import re

from tarvik import BoundBox, DesktopRobot, RDPRobot, WebRobot
from tarvik_editor.support import generate_default_variables


def boxes_on_screen():
    boxes = [BoundBox(0, 0, 9, 9, text="Total 5"), BoundBox(0, 20, 9, 29, text="Total 7")]
    for box in boxes:
        box.regex_match = re.match(r"Total (\d)", box.text)
    return boxes


@functools.cache
def usual_arguments(method):
    """Those that a robot takes by itself; a script leaves them out."""
    return {argument.name: argument.default for robot in (DesktopRobot, WebRobot, RDPRobot) if hasattr(robot, method)
            for argument in inspect.signature(getattr(robot, method)).parameters.values()}


class RecordingRobot:
    def __init__(self):
        self.calls = []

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
    return generate_default_variables() | {"name": "Ann", "amount": 1234.5, "items": ["a", "b"]}


def listed(variables):
    """What differs from one moment to the next is left out."""
    return {name: repr(value) for name, value in variables.items() if name not in generate_default_variables()}


def run_script(code, robot, variables):
    """The names of the failures of a script, as a host sees them."""
    module = {"__name__": "scenario"}
    exec(compile(code, "<script>", "exec"), module)
    module["generate_default_variables"] = lambda: variables
    try:
        module["main"](robot)
    except ExceptionGroup as group:
        return [type(error).__name__ for error in group.exceptions]
    return []
