"""The web applications: what their pages send is sent here, and one of them stands in a real browser."""

import json
import shutil
import signal
import subprocess
import sys
import urllib.error
import urllib.request
import uuid
import zipfile
from io import BytesIO
from pathlib import Path

import pytest

from conftest import BUILD
from test_log import finished_run, logs  # noqa: F401
from test_reader import EXPORT, TRUTH

INVOICE = Path(__file__).parents[2] / "examples/pages/invoice.pdf"


class App:
    def __init__(self, tool, *words):
        self.process = subprocess.Popen([BUILD / "bin/tarvik", "deploy", *map(str, words), "--port", "0"], text=True,
                                        cwd=tool.folder, env=tool.environment, stdout=subprocess.PIPE,
                                        stderr=subprocess.PIPE)
        self.url = self.process.stdout.readline().split(": ")[1].split()[0]

    def run(self, action, origin=None, **values):
        """Files are pairs of a name and their content."""
        border, body = uuid.uuid4().hex, b""
        for name, value in {"page": "", **values}.items():
            for one in value if isinstance(value, list) else [value]:
                file = f'; filename="{one[0]}"' if isinstance(one, tuple) else ""
                content = one[1] if file else str(one).encode()
                body += f'--{border}\r\nContent-Disposition: form-data; name="{name}"{file}\r\n\r\n'.encode() + content \
                    + b"\r\n"
        request = urllib.request.Request(f"{self.url}/run/{action}", data=body + f"--{border}--\r\n".encode(), headers={
            "Content-Type": f"multipart/form-data; boundary={border}", **({"Origin": origin} if origin else {})})
        return json.loads(urllib.request.urlopen(request, timeout=100).read())

    def fetch(self, file):
        return urllib.request.urlopen(self.url + file["address"]).read()


@pytest.fixture
def app(tool):
    started = []

    def start(*words):
        started.append(App(tool, *words))
        return started[-1]

    yield start
    for one in started:
        one.process.send_signal(signal.SIGINT)
        one.process.communicate(timeout=20)
        assert one.process.returncode == 0


def test_explores_runs(app, logs):  # noqa: F811
    explorer = app("explorer", "local", "--logs", logs)
    row, = explorer.run("list_runs")["outputs"]["runs"]["rows"]
    assert row[2].startswith("lamps")
    found = explorer.run("load_run", run=row[0])["outputs"]
    assert "images_metadata/" in found["content"] and found["metrics"]["script_name"].startswith("lamps")
    assert b"The lamp is gone" in b"".join(explorer.fetch(file) for file in found["files"])
    assert explorer.run("load_run", run="--lamps*")["outputs"]["content"] == found["content"]

    archives = explorer.run("analyse", run=row[0], metadata="true")["outputs"]["archives"]
    assert "debug_logs.txt" in zipfile.ZipFile(BytesIO(explorer.fetch(archives[0]))).namelist()
    assert "already done" in explorer.run("analyse", run=row[0])["notices"][0]
    videos = explorer.run("make_videos", run=row[0])["outputs"]["videos"]
    assert [file["name"] for file in videos] == ["video_0.mp4"]

    for run, error in {"": "is empty", "nobody": "not found", "run/../../..": "is not available",
                       row[3]: "is not available"}.items():
        assert error in explorer.run("load_run", run=run)["error"]
    assert "no project" in explorer.run("list_runs", project="../..")["error"]
    with pytest.raises(urllib.error.HTTPError):
        explorer.fetch({"address": f"/files/{uuid.uuid4()}/log.txt"})
    assert "no such action" in explorer.run("list_runs", origin="http://elsewhere.example")["error"]


def test_explores_projects(app, logs, tool):  # noqa: F811
    for project in "shop", "office":
        shutil.copytree(logs, tool.folder / "all" / project / "logs")
    explorer = app("explorer", "local", "--logs", "all", "--sub-logs")
    assert len(explorer.run("list_runs", project="shop")["outputs"]["runs"]["rows"]) == 1


def test_keeps_strangers_out(app, logs, tool):  # noqa: F811
    secret = tool.folder / "secret"
    (secret / "logs").mkdir(parents=True)
    (secret / "key.txt").write_text("marked")
    run, = (logs / "runs").iterdir()
    (run / "key.txt").symlink_to(secret / "key.txt")
    metrics = logs / "stats" / run.name / "metrics.json"
    metrics.unlink()
    metrics.symlink_to(secret / "key.txt")
    (logs / "other").symlink_to(secret)
    explorer = app("explorer", "local", "--logs", logs, "--sub-logs")
    found = explorer.run("load_run", run=f"runs/{run.name}")
    assert "'key.txt' is a link" in found["notices"][0] and "result" in found["outputs"]["metrics"]
    assert "key.txt" not in [file["name"] for file in found["outputs"]["files"]]
    for action in "analyse", "make_videos":
        assert "'key.txt' is a link" in explorer.run(action, run=f"runs/{run.name}")["error"]
    assert "no project" in explorer.run("list_runs", project="other")["error"]

    # A page whose name leads to this machine asks for the logs.
    stranger = urllib.request.Request(explorer.url, headers={"Host": "stranger.example:7860"})
    with pytest.raises(urllib.error.HTTPError, match="421"):
        urllib.request.urlopen(stranger)


def test_reads_invoices(app, tool):
    tool.environment["TARVIK__BUSINESS_REGISTER"] = "http://localhost:1"
    reader = app("reader")
    pdf = INVOICE.read_bytes()
    found = reader.run("process_files", documents=[("a.pdf", pdf), ("b.pdf", b"no PDF")])
    assert "Total files: 2, processed files: 1" in found["notices"][0]
    assert zipfile.ZipFile(BytesIO(reader.fetch(found["outputs"]["pictures"][0]))).namelist() == ["a_0.png"]
    assert found["outputs"]["rows"]["rows"][0][0] == "a.pdf"

    compared = reader.run("compare", read=("r.csv", EXPORT.encode()), truth=("t.csv", TRUTH.encode()),
                          merge_on="file_name", empty_rows="false", with_items="false")["outputs"]
    assert compared["shares"]["invoice_number"] == 0.5 and len(compared["differences"]["rows"]) == 1

    foreign = ("f.csv", "Datei;x,Nummer\n1,7\n".encode())
    assert reader.run("read_header", foreign=foreign)["outputs"]["mapping"]["rows"] == [["Datei;x", ""], ["Nummer", ""]]
    mapping = json.dumps([["Nummer", "invoice_number"], ["Datei;x", ""]])
    file, = reader.run("convert_csv", foreign=foreign, mapping=mapping, key="invoice_number")["outputs"]["converted"]
    assert reader.fetch(file) == b"invoice_number,Datei;x\n7,1.0\n"
    assert "Invalid column name" in reader.run("convert_csv", foreign=foreign, mapping='[["Nummer", "number"]]',
                                               key="invoice_number")["error"]


def test_asks_the_cloud(app, tool, cloud):
    (tool.home / "config.yaml").write_text(
        f"vision_server: {{hostname: {cloud.url}}}\ncredentials: {{client_id: tester, api_key: a key for tests}}")
    toolkit = app("toolkit")
    cloud.answer("/v1/llm/process-text", {"response": '{"name": "Žofie"}',
                                          "model_usage": {"tokens_in": 3, "tokens_out": 4, "total_tokens": 7}})
    asked = dict(instructions="Find the name", schema='{"type": "object"}')
    found = toolkit.run("process_text", pasted="I am Žofie", **asked)["outputs"]
    assert json.loads(found["data"]) == {"name": "Žofie"} and found["usage"].endswith("Total: 7")
    toolkit.run("process_text", pasted="x", pdf=("a.pdf", INVOICE.read_bytes()), **asked)
    assert "Page 0:" in json.dumps(cloud.requests("/v1/llm/process-text")[-1])
    for change, error in {"instructions": "Instructions cannot be empty", "schema": "Output schema cannot be empty",
                          "pasted": "Please provide either"}.items():
        assert error in toolkit.run("process_text", **{"pasted": "x", **asked, change: " "})["error"]

    cloud.answer("/v2/invoice", {"page_size": [], "invoice_data": {"invoice_id": {"value": "F7"}}})
    assert toolkit.run("process_invoice", invoice=("a.pdf", INVOICE.read_bytes()))["outputs"]["invoice_number"] == "F7"


def test_works_in_a_browser(app, logs, tool):  # noqa: F811
    explorer = app("explorer", "local", "--logs", logs)
    (tool.folder / "visit.py").write_text(f"""
import time, tarvik
robot = tarvik.create_web_robot(headless=True, resolution=(500, 900))
robot.go_to_url("{explorer.url}")
robot.execute_script("[...document.querySelectorAll('button')].find(b => b.textContent === 'Show logs').click()")
for _ in range(100):
    if robot.execute_script("return document.querySelector('td')?.textContent"):
        break
    time.sleep(0.1)
print(robot.execute_script("return [...document.querySelectorAll('td')].map(c => c.textContent).join()"))
print("overflow", robot.execute_script("return document.documentElement.scrollWidth - innerWidth"))
robot.close()
""")
    visit = subprocess.run([sys.executable, "visit.py"], cwd=tool.folder, capture_output=True, text=True, timeout=100,
                           env={**tool.environment, "PYTHONPATH": str(BUILD / "python")})
    assert ",lamps" in visit.stdout and "overflow 0" in visit.stdout, visit.stdout + visit.stderr
