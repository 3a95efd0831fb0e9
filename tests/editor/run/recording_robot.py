"""A robot that only remembers what it was told, and fails where a test wants it."""
from tarvik.core.actions.base import IMPLICIT_WAIT


class RecordingRobot:
    def __init__(self):
        self.calls = []

    def __getattr__(self, name):
        if name.startswith("_"):
            raise AttributeError(name)

        def record(*arguments, **named):
            if name == "set_animation_timeout":
                return
            if named.get("wait") is IMPLICIT_WAIT:
                del named["wait"]  # a script leaves it out
            self.calls.append(f"{name}{arguments}{named}")
            if named.get("scroll_n_times") == 13:
                raise TimeoutError("nothing moves")
        return record


def run_script(code, robot):
    """The names of the failures of a script, as a host sees them."""
    module = {"__name__": "scenario"}
    exec(compile(code, "<script>", "exec"), module)
    try:
        module["main"](robot)
    except ExceptionGroup as group:
        return [type(error).__name__ for error in group.exceptions]
    return []
