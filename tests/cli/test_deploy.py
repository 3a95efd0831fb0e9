"""Docker is a program that notes how it was called; the servers that it would start stand here."""

import json
import os
import signal
import subprocess
import time
from pathlib import Path

import pytest

from background_server import BackgroundServer, Handler
from conftest import BUILD

DOCKER = """#!/usr/bin/python3
import json, os, sys, time
with open(os.environ["CALLS"], "a") as calls:
    print(json.dumps([sys.argv[1:], os.getcwd(), dict(os.environ)]), file=calls)
if sys.argv[-1] == "up" and "FOREGROUND" in os.environ:
    time.sleep(60)
sys.exit(int(os.environ.get("STATUS", 0)) if "up" in sys.argv else 0)
"""


class Docker:
    def __init__(self, tool):
        program = tool.folder / "programs/docker"
        program.parent.mkdir()
        program.write_text(DOCKER)
        program.chmod(0o755)
        self._calls = tool.folder / "calls.json"
        tool.environment |= {"PATH": f"{program.parent}:{os.environ['PATH']}", "CALLS": str(self._calls)}

    def wait_for_call(self):
        while not (self._calls.exists() and self._calls.read_text().endswith("\n")):
            time.sleep(0.02)

    def calls(self):
        """What was asked, in which folder and with which settings."""
        found = [json.loads(line) for line in self._calls.read_text().splitlines()] if self._calls.exists() else []
        self._calls.unlink(missing_ok=True)
        return [(" ".join(words), Path(folder).name, settings) for words, folder, settings in found]


@pytest.fixture
def docker(tool):
    (tool.folder / "stack").mkdir()
    return Docker(tool)


@pytest.fixture
def orchestrator():
    """Both kinds of servers. They answer from the second question on."""
    class Orchestrator(Handler):
        asked = []

        def do_GET(self):
            self.asked.append(self.path)
            self.send(200 if len(self.asked) > 1 else 503)

        def do_POST(self):
            query = json.loads(self.body())["query"]
            self.asked.append(query)
            self.send(200, json.dumps({"data": {"hello": "👋"} if "hello" in query else {"tenant": []}}).encode())

    with BackgroundServer(Orchestrator) as server:
        Orchestrator.port = server.server_port
        yield Orchestrator


def settings(file):
    assert file.stat().st_mode & 0o777 == 0o600
    return dict(line.split("=", 1) for line in file.read_text().splitlines())


def test_starts_and_stops_both_servers(tool, docker, orchestrator):
    file = tool.folder / "stack/.env_server"
    start = ["deploy", "server", "start", "--work-dir", "stack", "--server-port", orchestrator.port, "-d"]
    assert "Hello world from GraphQL" in tool(*start)
    assert any("create_tenant" in query for query in orchestrator.asked)
    first = settings(file)
    (command, folder, given), = docker.calls()
    assert (command, folder) == ("compose -f docker-compose_server.yaml up -d", "stack")
    assert first.items() <= given.items() and len(first["TARVIK_SECRET_KEY"]) == 16

    tool(*start)
    second = settings(file)
    assert second["TARVIK_SECRET_KEY"] != first["TARVIK_SECRET_KEY"]
    assert second["POSTGRES_PASSWORD"] == first["POSTGRES_PASSWORD"]

    orchestrator.asked.clear()
    told = tool("deploy", "server-v3", "start", "--work-dir", "stack", "-dp", orchestrator.port)
    assert "Waiting for backend server to start" in told and "is ready!" in told
    assert settings(file).keys() == {"SERVER_PORT", "TARVIK_VERSION"}
    assert settings(file.with_name(".env_server.old")) == second

    docker.calls()
    tool("deploy", "server-v3", "stop", "--work-dir", "stack")
    assert [call[0] for call in docker.calls()] == ["compose -f docker-compose_server_v3.yaml down"]
    assert "Cannot stop it" in tool("deploy", "server", "stop")


def test_takes_down_what_does_not_start(tool, docker):
    tool.environment["STATUS"] = "3"
    start = ["deploy", "server-v3", "start", "--work-dir", "stack", "--port", "1"]
    told = tool(*start, status=1)
    assert "killing services" in told and "exit status 3" in told
    assert [call[0].split()[-1] for call in docker.calls()] == ["up", "down"]

    tool.environment |= {"STATUS": "0", "FOREGROUND": "1"}
    process = subprocess.Popen([BUILD / "bin/tarvik", *start], cwd=tool.folder, env=tool.environment, text=True,
                               stdout=subprocess.PIPE, stderr=subprocess.PIPE)
    assert "Waiting" in process.stdout.readline()
    docker.wait_for_call()
    process.send_signal(signal.SIGINT)
    assert "Aborted!" in process.communicate(timeout=20)[1] and process.returncode == 1
    assert [call[0].split()[-1] for call in docker.calls()] == ["up", "down"]


def test_refuses_a_key_of_another_form(tool, docker):
    for key in "ABCDEFGH1234567", "ABCDEFGH1234567x":
        assert "Secret key has invalid format" in tool(
            "deploy", "server", "start", "--work-dir", "stack", "--secret-key", key, status=2)
    assert not (tool.folder / "stack/.env_server").exists() and not docker.calls()


def test_asks_where_to_deploy(tool, docker):
    assert "Deployment cancelled" in tool("deploy", "worker", "start", "--worker-name", "w", "--git-url", "g",
                                          input="n\n", status=1)
    assert not list(tool.folder.glob("docker-compose*"))


def test_agents_keep_their_settings(tool, docker):
    stack = tool.folder / "stack"
    start = ["deploy", "agent", "start", "--work-dir", "stack", "--agent-name", "bot", "--git-url",
             "https://token=x@host/r", "--label", "a", "--label", "b", "--max-flows", "1"]
    assert "(2) must be equal to length of agent_max_flows (1)" in tool(*start, status=1)
    assert "set-up server first" in tool(*start, "--max-flows", "2", status=1)
    (stack / ".env_server").write_text("TARVIK_SECRET_KEY=ABC\n")
    tool(*start, "--max-flows", "2")
    kept = settings(stack / ".env_agent_bot")
    assert kept.items() >= {"PREFECT_PROJECT_NAME": "bot", "AGENT_LABELS": "a,b", "AGENT_MAX_FLOWS": "1,2",
                            "TARVIK_SECRET_KEY": "ABC", "GIT_REPO_URL": "https://token=x@host/r"}.items()
    assert (tool.folder / "prefect-data/bot/prefect").is_dir()

    (stack / ".env_agent_bot").write_text((stack / ".env_agent_bot").read_text().replace("VERSION=1", "VERSION=0"))
    again = ["deploy", "agent", "start-env", "--work-dir", "stack", "--agent-name", "bot"]
    tool(*again)
    tool(*again, "--update", "-d")
    tool("deploy", "agent", "stop", "--work-dir", "stack", "--agent-name", "bot")
    calls = docker.calls()
    assert [call[0].split("-p bot ")[1] for call in calls] == ["up", "up", "up -d", "down"]
    assert [call[2].get("TARVIK_VERSION", "")[:2] for call in calls[:3]] == ["1.", "0.", "1."]


def test_workers_keep_their_settings(tool, docker):
    tool("deploy", "worker", "start", "--work-dir", "stack", "--worker-name", "w", "--git-url", "g", "-d")
    assert settings(tool.folder / "stack/.env_worker_w")["WORK_POOL"] == "tarvik-local"
    assert (tool.folder / "stack/prefect-v3-data/w/volume").is_dir()
    assert "must not hold a line break" in tool(
        "deploy", "worker", "start", "--work-dir", "stack", "--worker-name", "v", "--git-url", "g\nA=1", status=1)


def test_runs_an_agent_here(tool):
    agent = ["deploy", "agent", "local", "--label"]
    assert "labels(2) and max-flows(1)" in tool(*agent, "a,b", "--max-flows", " 1 ", status=1)
    tool.environment["PYTHONPATH"] = str(Path(__file__).parents[1] / "support/standins")
    assert "Started a_b'_agent" in tool(*agent, "a,b'", "--max-flows", "1, 2")


@pytest.mark.parametrize("service", ["agent", "server", "server_v3", "worker"])
def test_compose_files_are_valid(service, tmp_path):
    file = Path(__file__).parents[2] / "resources/deploy" / service / "docker-compose.yaml"
    names = {"SERVER_PORT": "1", "APOLLO_HOST_PORT": "2", "UI_HOST_PORT": "3", "ROBOT_STREAM_PORT": "4", "PWD": "/"}
    subprocess.run(["docker-compose", "-f", file, "config", "-q"], check=True, env={**os.environ, **names})
