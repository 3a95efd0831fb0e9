"""Which programs a benchmark has running, and what they hold."""
import re
from pathlib import Path


def _read(path):
    try:
        return path.read_text()
    except OSError:  # ended meanwhile
        return ""


def programs_below(parent):
    """All that a process has started, and what that has started: process numbers with the names of their programs."""
    parents, names = {}, {}
    for folder in Path("/proc").glob("[0-9]*"):
        if found := re.search(r"^Name:\s+(.+)\n(?:.*\n)*?PPid:\s+(\d+)", _read(folder / "status")):
            names[int(folder.name)], parents[int(folder.name)] = found[1], int(found[2])
    family, found = {parent}, True
    while found:
        found = {child for child, its_parent in parents.items() if its_parent in family} - family
        family |= found
    return {process: names[process] for process in family - {parent}}


def held_by(process):
    folder = Path(f"/proc/{process}")
    status = dict(re.findall(r"^(\w+):\s+(\d+)", _read(folder / "status"), re.M))
    return {
        "memory, MB": int(status["RssAnon"]) / 1024,
        "shared, MB": int(status["RssShmem"]) / 1024,
        "handles": len(list((folder / "fd").iterdir())),
        "threads": int(status["Threads"]),
    }
