"""Fails when a topic of the runtime includes one that it does not use according to src/tarvik/CMakeLists.txt, or a folder
of the editor one that does not stand before it in the list below."""
import pathlib
import re
import sys

ROOT = pathlib.Path(__file__).parent.parent
TOPICS = ROOT / "src" / "tarvik"
EDITOR = ROOT / "src" / "editor"
EDITOR_FLOORS = [
    *(f"core/{folder}" for folder in ("resources", "texts", "keys", "log", "python", "expression", "script",
                                      "stored", "run_log", "values", "blocks", "export", "vault", "session", "screen", "run",
                                      "families", "assistant", "project", "archive", "settings", "tree")),
    *(f"ui/{folder}" for folder in ("support", "look", "widgets", "expression", "menu", "screen", "tree", "variables", "diagram", "logs", "assistant", "fields",
                                    "dialogs", "window")),
]


def used_topics():
    used = {}
    for kind, name, rest in re.findall(r"tarvik_(topic|library|driver)\((\w+)([^)]*)\)", (TOPICS / "CMakeLists.txt").read_text()):
        name = f"device/{name}" if kind == "driver" else name
        uses = re.search(r"USES ([\w\s]*?)(?:LINKS|$)", rest)
        used[name] = used["device"].copy() if kind == "driver" else {name}
        for other in uses.group(1).split() if uses else []:
            if other not in used:
                sys.exit(f"{name} uses {other}, which does not stand above it in src/tarvik/CMakeLists.txt")
            used[name] |= used[other]
    return used


def mistakes_of_editor():
    for file in sorted(EDITOR.glob("*/*/**/*.*")):
        folder = "/".join(file.relative_to(EDITOR).parts[:2])
        if folder not in EDITOR_FLOORS:
            yield f"{folder} has no place in EDITOR_FLOORS of {pathlib.Path(__file__).name}"
            continue
        for included in re.findall(r'#include "editor/(\w+/\w+)/', file.read_text()):
            if included not in EDITOR_FLOORS[:EDITOR_FLOORS.index(folder) + 1]:
                yield f"{file.relative_to(ROOT)} includes {included}, which does not stand before {folder}"


def main():
    used = used_topics()
    mistakes = [*mistakes_of_editor()]
    for file in sorted(TOPICS.rglob("*")):
        if file.suffix not in (".h", ".cpp"):
            continue
        topic, *folders, _ = file.relative_to(TOPICS).parts
        if topic == "device" and folders:
            topic = f"device/{folders[0]}"
        if topic not in used:
            mistakes.append(f"{file.relative_to(ROOT)}: its folder is no topic of src/tarvik/CMakeLists.txt")
            continue
        for included in re.findall(r'#include "tarvik/(\w+)/', file.read_text()):
            if included not in used[topic]:
                mistakes.append(f"{file.relative_to(ROOT)} includes {included}, which {topic} must not use")
        if re.search(r"#include <(Python\.h|pybind11|Q[A-Z])", file.read_text()):
            mistakes.append(f"{file.relative_to(ROOT)}: the runtime knows neither Python nor Qt")
    sys.exit("\n".join(mistakes) or 0)


main()
