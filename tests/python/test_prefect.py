"""Flows on the stand-in for the orchestrator; the processes, messages and servers are real."""

import base64
import hashlib
import hmac
import json
import logging
import os
import re
import signal
import subprocess
import sys
import time
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path
from types import SimpleNamespace

import pytest

from background_server import BackgroundServer, Handler
from conftest import BUILD

STANDINS = Path(__file__).parents[1] / "support/standins"
sys.path.append(str(STANDINS))  # at the end, where a real one comes first

import prefect  # noqa: E402
from prefect.artifacts import published  # noqa: E402
from prefect.engine.signals import FAIL  # noqa: E402
from prefect.engine.state import Failed, Success  # noqa: E402
from prefect.run_configs import LocalRun  # noqa: E402

from tarvik.modules.prefect import (  # noqa: E402
    TarvikNotifyTask, create_tarvik_flow, run_python_script, run_shell_command, run_tarvik_script,
)
from tarvik.modules.prefect.agent import TarvikAgent  # noqa: E402
from tarvik.modules.prefect.utils import MarkdownArtifact, ProcessStreamHandler  # noqa: E402


@pytest.fixture
def repository(tmp_path, monkeypatch, caplog):
    """A folder of scenarios that find the package."""
    caplog.set_level("DEBUG")
    published.clear()
    (tmp_path / "tarvik").symlink_to(BUILD / "python/tarvik")
    monkeypatch.setenv("DOCKER_REPO_PATH", str(tmp_path))
    monkeypatch.chdir(tmp_path)
    return tmp_path


def entries(caplog):
    return [(record.levelname, record.getMessage()) for record in caplog.records if record.name.startswith("prefect")]


def frame(content):
    return f"[TRV-MSG]{json.dumps(content)}[/TRV-MSG]\n".encode()


def record(level, message, **more):
    return frame({"log": {"name": "tarvik.x", "msg": message, "args": None, "levelname": level,
                          "levelno": getattr(logging, level), "exc_text": None, **more}})


def test_messages_survive_any_cut(tmp_path, caplog):
    caplog.set_level("INFO")
    output = (b"plain [TRV-MSG] text\n" + record("ERROR", "broken ", exc_text="Trace") + record("WARNING", "100 %")
              + "Žofie\n".encode() + frame({"artifact": "### Errors "}) + frame(["odd"]) + b"[TRV-MSG]{\"log\": cut")
    expected = [("ERROR", "plain [TRV-MSG] text"), ("ERROR", "broken "), ("WARNING", "100 %"), ("ERROR", "Žofie"),
                ("ERROR", 'Invalid message: ["odd"]'), ("ERROR", '[TRV-MSG]{"log": cut')]
    for cut in range(len(output)):
        caplog.clear()
        published.clear()
        with ProcessStreamHandler(prefect.context["logger"], tmp_path) as (errors, _, streams):
            for part in output[:cut], output[cut:]:
                errors.write(part)
                errors.flush()
                streams.handle_streams()
        # A cut in plain text makes two entries of it.
        together = "".join(message for _, message in entries(caplog))
        assert re.sub(r"\s", "", together) == re.sub(r"\s", "", "".join(message for _, message in expected)), cut
        report, = published
        assert re.fullmatch(r"# Report\n### Errors \n\n# Error\n```python\n\[.*\] broken \nTrace\n```\n", report)
    assert entries(caplog)[-1] == expected[-1]


def test_nothing_is_published_for_nothing():
    published.clear()
    artifact = MarkdownArtifact()
    artifact.publish()
    artifact.add_error_content("late")
    artifact.publish()
    artifact.publish()
    assert published == ["# Error\n```python\n[<timestamp>] late\n```\n"]


def test_a_scenario_tells_its_flow_what_it_does(repository, caplog):
    (repository / "my orders.py").write_text("""
import sys
import tarvik
from tarvik.modules.config import YAMLConfig

class Orders(tarvik.BaseScenario):
    def _run(self):
        tarvik.log_prefect_markdown_text("**two** orders")
        print(sys.argv[1:])
        raise ValueError("no paper")

with Orders(YAMLConfig()) as scenario:
    scenario.start()
""")
    with pytest.raises(FAIL, match="^Command failed with exit code 1$"):
        run_python_script("my orders.py", "a  b", {"PREFECT__RUN": "1", "PYTHONPATH": "/nowhere"})
    assert ("INFO", "['a', 'b']") in entries(caplog)
    failure = next(record for record in caplog.records if record.getMessage() == "Scenario failed during _run")
    assert (failure.name, failure.levelname, failure.robot_id) == ("prefect.task", "ERROR", "Orders")
    report, = published
    assert report.startswith("# Report\n**two** orders\n\n# Error\n") and "ValueError: no paper" in report


def test_wrong_scripts_are_refused_before_anything_starts(repository, monkeypatch):
    (repository / "a.PY").touch()
    with pytest.raises(ValueError, match=r"Invalid path to script '.*/none.py'"):
        run_python_script("none.py")
    with pytest.raises(ValueError, match="not a python-script"):
        run_python_script("a.PY")
    with pytest.raises(FileNotFoundError):
        run_shell_command("no-such-program")
    monkeypatch.delenv("DOCKER_REPO_PATH")
    with pytest.raises(RuntimeError, match="DOCKER_REPO_PATH was not set"):
        run_python_script("a.py")


def test_the_old_configuration_path_still_counts(repository, caplog):
    (repository / "a.py").write_text("import os; print(os.environ.get('TARVIK_CONFIG'))")
    with pytest.warns(UserWarning, match="'tarvik_config_path' is deprecated"):
        run_tarvik_script("main.yaml", "a.py")
    run_tarvik_script("", "a.py", env={"A": "b"})
    assert entries(caplog) == [("INFO", str(repository / "main.yaml")), ("INFO", "None")]


@pytest.mark.parametrize("number", [signal.SIGINT, signal.SIGTERM])
def test_a_stopped_flow_lets_its_scenario_clean_up(repository, number):
    (repository / "night.py").write_text("""
import time
import tarvik
from tarvik.modules.config import YAMLConfig

class Night(tarvik.BaseScenario):
    def _run(self):
        open("begun", "w").close()
        time.sleep(600)

with Night(YAMLConfig()) as scenario:
    scenario.start()
""")
    flow = subprocess.Popen(
        [sys.executable, "-c", "from tarvik.modules.prefect import run_python_script; run_python_script('night.py')"],
        env={**os.environ, "PYTHONPATH": f"{BUILD / 'python'}:{STANDINS}"}, stderr=subprocess.PIPE, text=True,
        start_new_session=True)
    while not (repository / "begun").exists():
        assert flow.poll() is None
        time.sleep(0.05)
    flow.send_signal(number)
    error = flow.communicate(timeout=60)[1]
    assert flow.returncode == 1 and ("FAIL" if number == signal.SIGINT else "Ended by SIGTERM") in error
    steps, = repository.glob("logs/stats/*/steps.json")
    assert json.loads(steps.read_text())["exception"]["message"] == "Ended by SIGTERM"


@pytest.fixture
def notified(repository, monkeypatch):
    """A notification server that keeps what it gets."""
    class Notified(Handler):
        def do_POST(self):
            self.server.received.append((self.path, self.headers["Authorization"], self.body()))
            self.send(self.server.status, b"an answer")

    server = BackgroundServer(Notified)
    server.received, server.status = [], 200
    configuration = {"notification": {"hostname": f"http://127.0.0.1:{server.server_port}/base"}}
    (repository / "config.yaml").write_text(json.dumps(configuration))
    monkeypatch.setenv("TARVIK_CONFIG", str(repository / "config.yaml"))
    yield server
    server.close()


def test_the_last_task_tells_how_the_flow_ended(notified, monkeypatch):
    key = b"a shared key \xff\xfe"
    monkeypatch.setitem(prefect.context, "flow_run_id", "žluť \U0001F600")

    class Work(prefect.Task):
        def run(self):
            run_shell_command("false")

    flow = create_tarvik_flow("orders", "shop")
    assert flow.run_config.labels == ["shop"] and flow.storage.add_default_labels is False
    last = TarvikNotifyTask(url_path="//notify", secret_key=base64.urlsafe_b64encode(key).decode(), trigger=None)
    flow.set_dependencies(last)
    assert isinstance(flow.run()[last], Success)
    flow = create_tarvik_flow("orders", "shop")
    flow.set_dependencies(last, upstream_tasks=[Work()])
    assert isinstance(flow.run()[last], Failed)

    for (path, authorization, body), is_successful in zip(notified.received, (True, False), strict=True):
        signature = base64.urlsafe_b64encode(hmac.new(key, body, hashlib.sha256).digest()).decode()
        assert (path, authorization) == ("/base/notify", f"HMAC {signature}")
        assert body.decode() == json.dumps({"flow_run_id": "žluť \U0001F600", "is_successful": is_successful})
    notified.status = 201
    with pytest.raises(RuntimeError, match="^201 error while sending notification, an answer$"):
        last.send_notification(True, Success())
    with pytest.raises(ValueError, match="url_path and secret_key"):
        TarvikNotifyTask(url_path="notify")


def flow_run(number, labels, **env):
    return SimpleNamespace(id=number, flow=SimpleNamespace(storage={"type": "Local"}),
                           run_config=LocalRun(labels, env))


def encrypted(text, key):
    command = ["openssl", "enc", "-aes-128-ecb", "-K", key.encode().hex(), "-a", "-A"]
    return subprocess.run(command, input=text.encode(), stdout=subprocess.PIPE, check=True).stdout.decode()


def test_an_agent_starts_no_more_than_fits(repository, monkeypatch, caplog):
    """Each run waits for a file of its name, and leaves the variables that it got."""
    (repository / "flow.py").write_text("""
import json, os, pathlib, time

class flow:
    def run():
        name = os.environ["PREFECT__CONTEXT__FLOW_RUN_ID"]
        pathlib.Path(name + ".json").write_text(json.dumps(dict(os.environ)))
        while not pathlib.Path(name).exists():
            time.sleep(0.02)
        raise SystemExit(3)
""")
    monkeypatch.setenv("PYTHONPATH", str(STANDINS))
    monkeypatch.setenv("PREFECT__FLOW_FILE", "flow.py")
    monkeypatch.setenv("TARVIK_SECRET_KEY", "ABCDEFGH12345678")
    agent = TarvikAgent([1, 9], ["a", "b"])
    assert (agent.name, agent.hostname_label) == ("a_b_agent", False)
    agent.server = [flow_run("one", ["a"], SECRET_MAIL=encrypted("žluť", "ABCDEFGH12345678"), MY_SECRET_="as it is"),
                    flow_run("two", ["a", "b"]), flow_run("three", ["b", "other"]), flow_run("four", ["other"]),
                    flow_run("five", ["b"], SECRET_MAIL=encrypted("x", "another key 1234"))]

    def poll():
        with ThreadPoolExecutor() as executor:
            started = agent._submit_deploy_flow_run_jobs(executor)
        agent.heartbeat()
        return [run.id for run in started]

    assert poll() == ["one", "three", "five"]
    assert "invalid label other, already deployed" in caplog.text
    assert "Maximum number of flows exceeded for two in environment" in caplog.text
    assert str(agent.failed["five"]) == "Error while decrypting variable 'SECRET_MAIL', check validity of secret-key"
    assert str(agent.environments["b"]) == "[b] future=0 processes=1 max_flows=9"
    agent.server = [run for run in agent.server if run.id != "five"]
    assert poll() == []

    (repository / "one").touch()
    process, = agent.environments["a"].deployed_processes
    assert process.wait(60) == 3
    variables = json.loads((repository / "one.json").read_text())
    assert (variables["SECRET_MAIL"], variables["MY_SECRET_"]) == ("žluť", "as it is")
    assert poll() == []  # its place is free only after the heartbeat
    assert "returned non-zero exit code 3!" in caplog.text and poll() == ["two"]
    for name in "two", "three":
        (repository / name).touch()
    for environment in agent.environments.values():
        for process in environment.deployed_processes:
            process.wait(60)


def test_an_agent_says_what_it_cannot_start(monkeypatch, caplog):
    with pytest.raises(ValueError, match=r"Number of max_flows \(\[1\]\) must match number of labels \(\['a', 'b'\]\)"):
        TarvikAgent([1], ["a", "b"])
    agent = TarvikAgent([1], ["a"])
    monkeypatch.delenv("TARVIK_SECRET_KEY", raising=False)
    with pytest.raises(ValueError, match="TARVIK_SECRET_KEY must have 16, 24 or 32 characters, not 0"):
        agent.deploy_flow(flow_run("one", ["a"], SECRET_A="QUJD"))
    docker = flow_run("two", ["a"])
    docker.flow.storage["type"] = "Docker"
    with pytest.raises(TypeError, match="Unsupported Storage type: Docker"):
        agent.deploy_flow(docker)
    nowhere = flow_run("three", ["a"])
    nowhere.run_config.working_dir = "/no/such/folder"
    with pytest.raises(ValueError, match="nonexistent `working_dir` configured: /no/such/folder"):
        agent.deploy_flow(nowhere)
    agent._get_ready_flow_runs = lambda: 1 / 0
    assert agent._submit_deploy_flow_run_jobs(None) == [] and "Failed to query for ready flow runs" in caplog.text
