"""The real editor in a window on a screen of its own, and the projects that it opens. Its settings are its own too."""
import json
import os
import shutil
import subprocess
import time
import uuid
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2]
WHOLE_SCREEN = """<openbox_config xmlns="http://openbox.org/3.4/rc"><applications>
<application type="normal"><decor>no</decor><maximized>yes</maximized></application></applications></openbox_config>"""


class EditorProgram:
    """Wants the recognition server of tools/with-local-cloud around it."""

    def __init__(self, folder, projects, profiles, size="1600x1000", general=None):
        self.settings = folder / "tarvik/editor"
        (self.settings / "profiles").mkdir(parents=True)
        shutil.copy(os.environ["TARVIK__USER_CONFIG_PATH"], self.settings / "tarvik-config.yaml")
        for name, profile in profiles.items():
            (self.settings / "profiles" / f"{name}.json").write_text(json.dumps({"name": name} | profile))
        (self.settings / "config.yaml").write_text(json.dumps(
            {"version": 10, "recent_files": [str(file) for file in projects], "general": general or {}}))
        self._start_screen(size)
        self.process = subprocess.Popen([ROOT / "build/bin/tarvik_editor"], cwd=folder, stdout=subprocess.DEVNULL,
                                        env=os.environ | {"XDG_CONFIG_HOME": str(folder)})

    def _start_screen(self, size):
        ready, number = os.pipe()
        self._screen = subprocess.Popen(["Xvfb", "-displayfd", str(number), "-screen", "0", f"{size}x24", "-noreset"],
                                        pass_fds=[number], stderr=subprocess.DEVNULL)
        os.environ["DISPLAY"] = ":" + os.read(ready, 10).decode().strip()
        rules = self.settings / "openbox.xml"
        rules.write_text(WHOLE_SCREEN)
        self._windows = subprocess.Popen(["openbox", "--config-file", rules], stderr=subprocess.DEVNULL)

    def log(self):
        file = self.settings / "logs/editor.log"
        return file.read_text() if file.exists() else ""

    def says(self, text, timeout=20):
        """Whether the log holds it in time."""
        end = time.monotonic() + timeout
        while not (is_said := text in self.log()) and time.monotonic() < end:
            time.sleep(0.2)
        return is_said

    def picture(self, file):
        subprocess.run(["import", "-window", "root", file], check=False)

    def close(self):
        for process in (self.process, self._windows, self._screen):
            process.terminate()
            try:
                process.wait(20)
            except subprocess.TimeoutExpired:
                process.kill()


def value(content):
    names = {bool: "BoolValue", int: "IntValue", str: "StrValue"}
    if isinstance(content, dict):
        return content
    return {"__class__": ("parameters.primitive", names[type(content)]), "value": content}


def variable(expression):
    return {"__class__": ("parameters.variable", "VariableValue"), "value": expression}


def element(kind, label):
    return {"__class__": ("parameters.tarvik_internal", f"{kind}ElementValue"), "values": {"text": value(label)}}


def block(module, name, children=(), **values):
    return {"__class__": (f"actions.{module}", name), "unique_id": uuid.uuid4().hex, "children": list(children),
            "values": {name: value(content) for name, content in values.items()}}


def open_url(url):
    return block("other", "GoToUrlAction", url=repr(url))


def click(kind, label):
    return block("mouse_actions", "ClickAction", search_object=element(kind, label))


def type_text(label, text):
    return block("keyboard_actions", "TypeText", search_object=element("Input", label), text=text)


def wait_for(label, **more):
    return block("input_actions", "WaitForAction", search_object=element("Text", label), **more)


def for_each(name, items, *children):
    return block("loop", "LoopOverAction", children, iterable=items, iterator=name)


def condition(expression, then, otherwise):
    branches = [block("condition", "TruthyBlock", then), block("condition", "FalsyBlock", otherwise)]
    return block("condition", "ConditionAction", branches, condition=expression)


def _document(root):
    """Objects name their classes by numbers, which the document explains."""
    classes = {}

    def numbered(stored):
        if isinstance(stored, tuple):
            return classes.setdefault(stored, hex(len(classes)))
        if isinstance(stored, list):
            return [numbered(item) for item in stored]
        if isinstance(stored, dict):
            return {name: numbered(value) for name, value in stored.items()}
        return stored

    tree = numbered(root)
    return {"obj": tree, "__mapping__": {number: [f"tarvik_editor.{module}", name]
                                         for (module, name), number in classes.items()}}


def write_project(file, blocks, cron=None, profile=None, settings=None):
    schedule = {"config": {"cron": cron}, "auto_schedule": True, "run_profile": profile} if cron else None
    root = _document(block("block", "ActionBlock", blocks))
    file.write_text(json.dumps({"id": str(uuid.uuid4()), "root_action": root, "schedule": schedule,
                                "settings": settings or {}}))
