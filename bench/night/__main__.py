#!/usr/bin/python3
"""A night of the editor: ten scheduled scenarios against changing pages, and every kind of trouble.

    /usr/bin/python3 bench/night [MINUTES]     120 minutes if nothing is said

In turn a robot is killed, the pages' server vanishes, the disk is full and the recognition server hangs. Prints which
runs were due, what became of them, what their archives lack, and what the programs held at the start, in the middle and
at the end; after SIGTERM too, which ends the night early. Ends with code 1 if a run failed without trouble. What can
tell why stays in build/night. Needs the Debian packages imagemagick and mousepad.
"""
import contextlib
import datetime
import json
import os
import random
import shutil
import signal
import statistics
import sys
import threading
import time
import zipfile
from pathlib import Path

ROOT = Path(__file__).resolve().parents[2]
if "SMALL_DISK" not in os.environ:
    os.environ |= {"SMALL_DISK_SIZE": "400M", "NIGHT": str(os.getpid())}
    commands = [ROOT / name for name in ("tools/with-local-cloud", "tests/support/with-small-disk",
                                         "tests/support/with-keyring")]
    os.execv(commands[0], [*commands, "/usr/bin/python3", *sys.argv])

DISK = Path(os.environ["SMALL_DISK"])
os.environ["TMPDIR"] = f"{DISK}/tmp"
sys.path += [str(ROOT / "bench"), str(ROOT / "tests")]

import tarvik
from pages import ChangingPages
from processes import held_by, programs_below
from scenarios import ALWAYS_FAILS, write_projects
from support.editor_program import EditorProgram
from tarvik.core.utils.configuration import load_default_config
from tarvik.core.utils.global_context import GlobalContext

RESULTS = ROOT / "build/night"
INTERVAL = 10  # minutes from one run of a scenario to its next; there is one scenario for each of them
AFTERMATH = datetime.timedelta(seconds=45)  # in which a run may still fail because of a trouble


def now():
    return datetime.datetime.now().astimezone()


def recognition_server():
    server, = [process for process, name in programs_below(int(os.environ["NIGHT"])).items() if name == "tarvik-cloud"]
    return server


def switch_to_auto_mode(editor):
    robot = tarvik.create_desktop_robot(global_context=GlobalContext.new(load_default_config()))
    robot.wait_for(tarvik.Button("Connect"), timeout=60)  # the editor asks for a robot at first
    robot.key_shortcut(tarvik.key.ESCAPE)
    robot.click(tarvik.Text("Auto Mode"))
    robot.close()
    if not editor.says("SCHEDULED execution mode"):
        editor.picture(RESULTS / "start.png")
        sys.exit("The editor can't be switched to Auto Mode; build/night/start.png shows it.")


class Troubles:
    """One after the other, with some calm between them. `past` tells which there were, from when to when."""

    def __init__(self, editor, pages, pause):
        self.past = []
        self._editor, self._pages, self._pause = editor, pages, pause
        self._end = threading.Event()
        self._thread = threading.Thread(target=self._work)
        self._thread.start()

    def close(self):
        self._end.set()
        self._thread.join()

    def _work(self):
        while True:
            for trouble in (self.robot_killed, self.pages_away, self.disk_full, self.recognition_hangs):
                if self._end.wait(self._pause):
                    return
                begin = now()
                trouble()
                self.past.append((trouble.__name__.replace("_", " "), begin, now()))
                print(f"{begin:%H:%M:%S} to {now():%H:%M:%S} {self.past[-1][0]}", flush=True)

    def robot_killed(self):
        while not (robot := [process for process, name in programs_below(self._editor.process.pid).items()
                             if name.startswith(("chrom", "tarvik-child"))]):
            if self._end.wait(1):
                return
        self._end.wait(random.random() * 10)
        try:
            os.kill(random.choice(robot), signal.SIGKILL)
        except ProcessLookupError:  # its run has ended
            pass

    def pages_away(self):
        self._pages.vanish()
        self._end.wait(60)
        self._pages.come_back()

    def disk_full(self):
        ballast = DISK / "ballast"
        end = time.monotonic() + 90
        with open(ballast, "wb", buffering=0) as file:
            while time.monotonic() < end and not self._end.is_set():
                try:
                    file.write(bytes(1 << 16))
                except OSError:
                    self._end.wait(0.2)
        ballast.unlink()

    def recognition_hangs(self):
        cloud = recognition_server()
        os.kill(cloud, signal.SIGSTOP)
        self._end.wait(60)
        os.kill(cloud, signal.SIGCONT)


class Figures:
    """What is held between two runs, when no robot is there."""

    def __init__(self, editor):
        self._editor, self._cloud, self.samples = editor.process.pid, recognition_server(), []

    def take(self):
        robots = programs_below(self._editor)
        if any(name.startswith(("chrom", "tarvik-child")) for name in robots.values()):
            return
        sample = {"time": f"{now():%H:%M:%S}"}
        for name, process in {"editor": self._editor, "recognition": self._cloud}.items():
            sample |= {f"{name}: {what}": figure for what, figure in held_by(process).items()}
        self.samples.append(sample | {"left programs": len(robots), "files in tmp": len(list((DISK / "tmp").iterdir())),
                                      "disk, MB": shutil.disk_usage(DISK).used / 1e6})
        with open(RESULTS / "figures.jsonl", "a") as file:
            file.write(json.dumps(self.samples[-1]) + "\n")

    def print(self):
        """Start, middle and end, each the median of a tenth of the night."""
        part = max(1, len(self.samples) // 10)
        middle = len(self.samples) // 2
        print(f"\n{'':26}{'start':>10}{'middle':>10}{'end':>10}")
        for what in list(self.samples[0])[1:] if self.samples else ():
            parts = (self.samples[:part], self.samples[middle:middle + part], self.samples[-part:])
            print(f"{what:26}" + "".join(f"{statistics.median(sample[what] for sample in samples):10.1f}"
                                         for samples in parts))


def read_run(archive):
    """What the archive says, with what it lacks."""
    try:
        with zipfile.ZipFile(archive) as file:
            names = file.namelist()
            run = json.loads(file.read("properties.json"))
            run["lacks"] = [what for what, is_there in {
                "log": "log.json" in names, "pictures": any(name.startswith("log_images/") for name in names),
            }.items() if not is_there]
    except (zipfile.BadZipFile, KeyError, ValueError) as error:
        return {"scenario_name": archive.stem.split("_")[0], "status": f"unreadable: {error}", "lacks": ["everything"],
                "start_time": None, "archive": archive}
    return run | {"archive": archive}


def due_between(begin, end, number):
    """How often the scenario with this number is due."""
    first = begin.replace(second=0, microsecond=0) + datetime.timedelta(minutes=1)
    return sum((first + datetime.timedelta(minutes=passed)).minute % INTERVAL == number
               for passed in range(int((end - first).total_seconds() // 60) + 1))


def cause_of(run, troubles):
    if run["scenario_name"] == ALWAYS_FAILS:
        return "always fails"
    if not run["start_time"]:
        return None
    begin, end = (datetime.datetime.fromisoformat(run[time]).astimezone() for time in ("start_time", "end_time"))
    return next((name for name, from_, to in troubles if begin <= to + AFTERMATH and end >= from_), None)


def print_runs(archives, projects, begin, end, troubles):
    """Returns the runs that failed without a cause."""
    runs = [read_run(archive) for archive in sorted(archives.glob("*.zip"))]
    unexplained = []
    print(f"\n{'':20}{'due':>8}{'done':>8}{'failed':>8}{'by trouble':>12}   archives lack")
    for number, project in enumerate(projects):
        own = [run for run in runs if run["scenario_name"] == project.stem]
        failed = [run for run in own if not run["status"].startswith("Success")]
        causeless = [run for run in failed if not cause_of(run, troubles)]
        unexplained += causeless
        lacks = sorted({what for run in own for what in run["lacks"]})
        print(f"{project.stem:20}{due_between(begin, end, number):8}{len(own):8}{len(failed):8}"
              f"{len(failed) - len(causeless):12}   {', '.join(lacks)}")
    return unexplained


def wait_for_morning(editor, figures, minutes):
    morning = now() + datetime.timedelta(minutes=minutes)
    stopped = threading.Event()
    for request in (signal.SIGINT, signal.SIGTERM):
        signal.signal(request, lambda *_: stopped.set())
    while now() < morning and editor.process.poll() is None and not stopped.wait(3):
        figures.take()


def main(minutes):
    os.chdir(DISK)
    shutil.rmtree(RESULTS, ignore_errors=True)
    RESULTS.mkdir(parents=True)
    (DISK / "tmp").mkdir()
    pages = ChangingPages()
    projects = write_projects(DISK / "projects", pages.url, INTERVAL)
    profiles = {"Browser": {"type": "web"}, "Desktop": {"type": "desktop", "monitor_id": 1}}
    with contextlib.closing(EditorProgram(DISK / "settings", projects, profiles,
                                          general={"find_timeout": 30, "animation_timeout": 10})) as editor:
        switch_to_auto_mode(editor)
        begin, figures = now(), Figures(editor)
        print(f"{begin:%H:%M:%S} the night begins; its files are in /proc/{os.getpid()}/root{DISK}", flush=True)
        with contextlib.closing(Troubles(editor, pages, pause=min(180, minutes * 60 / 6))) as troubles:
            wait_for_morning(editor, figures, minutes)
        end, exit_code = now(), editor.process.poll()
        editor.picture(RESULTS / "end.png")
    shutil.copytree(editor.settings / "logs", RESULTS / "logs")

    unexplained = print_runs(editor.settings / "runs", projects, begin, end, troubles.past)
    figures.print()
    for run in unexplained:
        shutil.copy(run["archive"], RESULTS)
        print(f"Failed without trouble: {run['archive'].name}")
    if exit_code is not None:
        sys.exit(f"The editor has ended by itself, with code {exit_code}.")
    sys.exit(bool(unexplained))


main(float(sys.argv[1]) if len(sys.argv) > 1 else 120)
