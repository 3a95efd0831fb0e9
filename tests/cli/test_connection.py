import json
import subprocess
import tempfile
import time
from pathlib import Path

import pytest


@pytest.fixture(scope="module")
def ports():
    with tempfile.TemporaryDirectory() as folder:
        ready = Path(folder) / "ready.json"
        servers = subprocess.Popen(["/usr/bin/python3", Path(__file__).parents[1] / "support/mail_servers.py", folder])
        while not ready.exists():
            assert servers.poll() is None
            time.sleep(0.02)
        yield json.loads(ready.read_text())
        servers.terminate()
        servers.wait()


@pytest.mark.parametrize("kind, user, cases", [("imap", "eva", 18), ("smtp", "ann@example.com", 12)])
def test_finds_the_settings_that_work(tool, ports, kind, user, cases):
    told = tool("test-connection", kind, "--host", "localhost", "--username", user, "--port", ports[kind],
                input="secret\n")
    lines = [line.split(" | ", 2)[2] for line in told.splitlines()]
    tried, answers = lines[::2], lines[1::2]
    assert len(tried) == len(answers) == 2 * cases and "secret" not in told

    def works(case):
        if kind == "smtp":  # the server knows no encryption, and without it nobody signs in
            return f"port={ports[kind]}" in case and "unencrypted=True" in case
        return f"port={ports[kind]}" in case and "oauth2=False" in case and (
            "unencrypted=True" in case or "tls=True" in case and "no_verify=True" in case)

    assert [case for case, answer in zip(tried, answers) if answer == "OK"] == [*filter(works, tried)]


def test_says_where_the_logs_of_a_remote_desktop_are(tool):
    told = tool("test-connection", "rdp", "--host", "localhost", "--username", "eva", "--password", "secret",
                "--port", "1")
    assert told.count("[RDP] port=") == 2 and "port=default" in told
    folder = Path(told.split("Find log files in: ")[1].splitlines()[0])
    assert folder.is_dir() and "secret" not in "".join(file.read_text() for file in folder.rglob("*.txt"))
