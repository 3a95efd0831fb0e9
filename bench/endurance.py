#!/usr/bin/python3
"""Does the same work over and over against a changing page, and shows whether anything grows.

    bench/endurance.py [STEPS]     2,000 steps if nothing is said

Prints what the first, the middle and the last hundred steps took, and what the scenario, its capture process and the
recognition server held at their ends. Fails if something grew from the middle to the end, or if the log outgrew its
limit.
"""

import os
import statistics
import sys
import tempfile
import time
from pathlib import Path

ROOT = Path(__file__).resolve().parents[1]
if "TARVIK__USER_CONFIG_PATH" not in os.environ:
    command = ROOT / "tools/with-local-cloud"
    os.execv(command, [command, "/usr/bin/python3", *sys.argv])

import tarvik
from processes import held_by, programs_below
from tarvik import Button, Input, Text
from tarvik.core.utils.configuration import load_default_config
from tarvik.core.utils.global_context import GlobalContext

WINDOW = 100  # steps
LOG_LIMIT = 10_000_000  # bytes; reached after some hundred steps
PROCESSES = {"scenario": "python3", "capture": "tarvik-child", "cloud": "tarvik-cloud"}


def size(folder):
    return sum(file.stat().st_size for file in folder.rglob("*") if file.is_file())


def everything_held(log_folder, cache_folder):
    running = programs_below(os.getpid()) | {os.getpid(): "python3"}
    figures = {"processes": len(running)}
    for name, program in PROCESSES.items():
        process, = [number for number, its_program in running.items() if its_program.startswith(program)]
        figures |= {f"{name}: {what}": figure for what, figure in held_by(process).items()}
    return figures | {"log, MB": size(log_folder) / 1e6, "cache, MB": size(cache_folder) / 1e6}


def work_through(robot, page):
    if page % 10 == 0:
        robot.type_text(Input("Amount"), str(page * 7))
    robot.click(Button("Next"))
    robot.wait_for(Text(f"Page {page + 1}"), timeout=20)


def print_table(windows):
    first_column = max(map(len, windows[0][1]))
    print(f"\n{'steps':{first_column}}" + "".join(f"{name:>14}" for name, _ in windows))
    for what in windows[0][1]:
        print(f"{what:{first_column}}" + "".join(f"{figures[what]:14.1f}" for _, figures in windows))


def grown(middle, last):
    """What is clearly more at the end than it was half-way. The cache may, up to a gigabyte."""
    return [what for what in last if what != "cache, MB" and last[what] > 1.1 * middle[what] + 3]


def main(steps):
    config = load_default_config()
    config.logger.max_disk_size = LOG_LIMIT
    context = GlobalContext.new(config)
    folder = tarvik.init_logging(global_context=context).script_run_log_folder
    robot = tarvik.create_web_robot(headless=True, resolution=(700, 400), global_context=context)
    robot.go_to_url((ROOT / "bench/pages/changing.html").as_uri(), wait=1)

    ends = [WINDOW, (steps + WINDOW) // 2, steps]
    windows, times = [], []
    for step in range(steps):
        started = time.monotonic()
        work_through(robot, step)
        times.append(1000 * (time.monotonic() - started))
        if step + 1 in ends:
            figures = {"a step, ms": statistics.median(times[-WINDOW:])} | everything_held(folder, Path(config.cache.folder))
            windows.append((f"{step + 2 - WINDOW}-{step + 1}", figures))
    context.close()

    print_table(windows)
    if size(folder) > LOG_LIMIT:
        sys.exit(f"The log takes {size(folder)} bytes with its drawn pictures, more than its limit of {LOG_LIMIT}.")
    if growing := grown(windows[1][1], windows[2][1]):
        sys.exit("Grew from the middle to the end: " + ", ".join(growing))


with tempfile.TemporaryDirectory() as work:  # no cache of an earlier run
    os.chdir(work)
    main(max(int(sys.argv[1]) if len(sys.argv) > 1 else 2000, 3 * WINDOW))
