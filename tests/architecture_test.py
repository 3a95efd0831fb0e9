"""Fails when a folder includes one that does not stand above it in docs/architecture.md, or a topic of the runtime one
that it does not use according to src/tarvik/CMakeLists.txt."""
import pathlib
import re
import sys

ROOT = pathlib.Path(__file__).parent.parent
TOPICS = ROOT / "src" / "tarvik"
PAGE = "docs/architecture.md"


def floors(heading):
    """The folders that the table below a heading of the page names, from the ground floor up."""
    section = (ROOT / PAGE).read_text().split(f"\n## {heading}\n")[1].split("\n## ")[0]
    return [folder for row in re.findall(r"^\| (`.+?) \|", section, re.MULTILINE) for folder in re.findall(r"`(.+?)`", row)]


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


def mistakes_of_page(used):
    above = set()
    for folder in floors("The runtime's floors"):
        above.add(folder)
        for other in sorted(used.get(folder, {folder}) - above):
            yield f"{folder} uses {other}, which does not stand above it in {PAGE}"
    for folder in sorted(above ^ {topic for topic in used if "/" not in topic}):
        yield f"{folder} stands only in one of {PAGE} and src/tarvik/CMakeLists.txt"


def mistakes_of_floors(program, depth, known):
    """Of a program that is no library of topics; `depth` tells how many folders deep its floors lie."""
    for file in sorted((ROOT / "src" / program).glob("*/" * depth + "**/*.*")):
        folder = "/".join(file.relative_to(ROOT / "src" / program).parts[:depth])
        if folder not in known:
            yield f"{folder} has no place in {PAGE}"
            continue
        for included in re.findall(rf'#include "{program}/((?:\w+/){{{depth}}})', file.read_text()):
            included = included.rstrip("/")
            if included not in known[:known.index(folder) + 1]:
                yield f"{file.relative_to(ROOT)} includes {included}, which does not stand above {folder} in {PAGE}"


def main():
    used = used_topics()
    mistakes = [*mistakes_of_page(used),
                *mistakes_of_floors("editor", 2, [*(f"core/{folder}" for folder in floors("The editor's core")),
                                                  *floors("The editor's floors")]),
                *mistakes_of_floors("local_cloud", 1, floors("The local cloud's floors"))]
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
