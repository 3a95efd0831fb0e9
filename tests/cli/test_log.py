import json
import re
import shutil
import subprocess
import sys

import openpyxl
import pytest

from background_server import BackgroundServer, Handler
from conftest import BUILD

SCENARIO = """
import numpy, tarvik, time
from tarvik.core.utils.logging import get_logger_advanced

class Lamps(tarvik.BaseScenario):
    def _run(self):
        log = get_logger_advanced("lamps")
        for shade in range(6):
            log.info("Lamp %d", shade, image=numpy.full((90, 160, 3), 40 * shade, numpy.uint8))
            time.sleep(0.002)  # names hold milliseconds
        log.debug("No ERROR yet")
        try:
            {}["lamp"]
        except KeyError:
            log.exception("The lamp is gone")
        log.info("Going on")
        log.error("The lamp is gone again")

with Lamps({}) as scenario:
    scenario.start()
"""


@pytest.fixture(scope="module")
def finished_run(tmp_path_factory):
    folder = tmp_path_factory.mktemp("run")
    (folder / "lamps.py").write_text(SCENARIO)
    done = subprocess.run([sys.executable, "lamps.py"], cwd=folder, capture_output=True, text=True,
                          env={"PYTHONPATH": str(BUILD / "python"), "TARVIK__HOME_DIR": str(folder / "home")})
    assert done.returncode == 0, done.stderr
    return folder / "logs"


@pytest.fixture
def logs(finished_run, tmp_path):
    return shutil.copytree(finished_run, tmp_path / "logs")


def test_gathers_what_led_to_each_error(tool, logs):
    run, = (logs / "runs").iterdir()
    told = tool("log", "analyze", "--run", run, "--images", "--video")
    first, second = sorted((run / "error_analysis").iterdir())
    assert "Detected 2 errors" in told and str(first) in told and str(second) in told
    text = (first / "debug_logs.txt").read_text()
    assert "Lamp 5" in text and "KeyError: 'lamp'" in text and "No ERROR yet" not in text and "again" not in text
    assert "Going on" in (second / "debug_logs.txt").read_text()
    assert len(list((first / "images").glob("*.png"))) == 6 and (first / "video_0.mp4").stat().st_size > 1000

    (first / "mark").touch()
    assert "already exists" in tool("log", "analyze", "--run", run)
    (run / "error_analysis/.unfinished").touch()  # the last time was broken off
    tool("log", "analyze", "--run", run, "-w", "1h5m")
    assert not (first / "mark").exists() and not (first / "images").exists()
    assert "is no time" in tool("log", "analyze", "--run", run, "-w", "soon", status=2)


def test_draws_pictures_and_videos(tool, logs):
    tool("log", "generate", "--auto", "--input", logs)
    run, = (logs / "runs").iterdir()
    assert len(list((run / "images").glob("*.png"))) == 6
    assert "Missing option '-o' / '--output'" in tool("log", "generate", "-i", run / "images_metadata", status=2)
    tool("log", "generate", "-i", run / "images_metadata", "-o", "drawn", "-n", 2)
    assert len(list((tool.folder / "drawn").glob("*.png"))) == 2
    assert "Interval error" in tool("log", "generate", "-i", run, "-o", "drawn", "-s", "12:00", "-b", "11:00:00", status=1)

    tool("log", "video", "-i", run / "images_metadata", "-o", ".", "--batch-size", 4, "-lq")
    assert sorted(file.name for file in tool.folder.glob("*.mp4")) == ["video_0.mp4", "video_1.mp4"]
    assert "No metadata json-files" in tool("log", "video", "-i", logs, "-o", ".")


def test_sums_up_local_runs(tool, logs):
    found = tool("log", "stats", "local", "-i", logs / "stats", "-o", "sums", "--monthly")
    assert "Success rate: 100.00%" in found
    file, = (tool.folder / "sums").iterdir()
    assert re.fullmatch(r"\d\d-\d{4}-lamps.*-stats\.txt", file.name) and "Metrics: {'cache_save': 0" in file.read_text()
    assert "No folders to process" in tool("log", "stats", "local", "-i", logs / "stats", "-o", "s", "-n", "other")


@pytest.fixture
def prefect():
    """A server with four runs of one flow; one of them has two artifacts."""
    def run(number, state):
        return {"data": {"markdown": "# Report\nfine\n# Error\nnone"}, "task_run": {"flow_run": {
            "id": str(number), "state": state, "start_time": "2024-01-05T10:00:00+00:00",
            "scheduled_start_time": "2024-01-05T10:00:00+00:00", "end_time": "2024-01-05T10:10:00+00:00",
            "flow": {"id": "f", "name": "[TEST] lamps", "is_schedule_active": True, "project": {"name": "shop"}}}}}

    runs = [run(number, "Success" if number < 2 else "Failed") for number in (0, 1, 2, 3, 3)]

    class Prefect(Handler):
        queries = []

        def do_POST(self):
            self.queries.append(json.loads(self.body())["query"])
            self.send(200, json.dumps({"data": {"task_run_artifact": runs}}).encode())

    with BackgroundServer(Prefect) as server:
        Prefect.url = f"http://localhost:{server.server_port}/graphql"
        yield Prefect


def test_sums_up_runs_of_the_orchestrator(tool, prefect):
    stats = ["log", "stats", "prefect", "-e", prefect.url, "-o", "out", "-sd", "01-01-2024"]
    told = tool(*stats, "-ed", "15-03-2024", "--monthly")
    assert "Total runs: 4" in told and "Success rate: 50.00%" in told and "Duplicate flow run ID '3'" in told
    assert [re.findall(r'_[gl]t:"([^"]*)"', query) for query in prefect.queries] == [
        ["2024-01-01", "2024-02-01"], ["2024-02-01", "2024-03-01"], ["2024-03-01", "2024-03-16"]]
    books = sorted((tool.folder / "out").glob("*.xlsx"))
    assert len(books) == 3 and books[2].name == "prefect_flow_runs_2024-03-01_2024-03-15_0.xlsx"
    book = openpyxl.load_workbook(books[0])
    first = dict(zip(*(list(row) for row in book["Flow Runs"].iter_rows(max_row=2, values_only=True))))
    assert str(first["start_time"]) == "2024-01-05 10:00:00" and str(first["duration"]) == "0:10:00"
    assert first["is_test"] is True and first["project_name"] == "shop"
    summary = [str(cell) for cell in [*book["Summarized Stats"].iter_rows(values_only=True)][1]]
    assert summary == ["[TEST] lamps", "4", "0:20:00", "0:05:00", "0.5"]
    assert "at most 182 days" in tool(*stats, "-ed", "01-08-2024", status=2)
    assert "task_run_artifact" in tool("log", "stats", "prefect-ping", "-e", prefect.url)
