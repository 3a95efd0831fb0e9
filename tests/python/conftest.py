import json
import os
import subprocess
import sys
import tempfile
import textwrap
import time
from pathlib import Path

import pytest

import tarvik
from tarvik.actions.email.schemas import EmailAttachment, create_mime_email
from tarvik.core.utils.common import tarvik_sleep_context
from tarvik.core.utils.global_context import GlobalContext

BUILD = Path(tarvik.__file__).parents[2]
sys.path.append(str(Path(__file__).parents[1] / "support"))

from local_cloud import LocalCloud


@pytest.fixture
def waits():
    """The sleeps of this thread in seconds. They take no time."""
    seconds = []
    before = tarvik_sleep_context.set(seconds.append)
    yield seconds
    tarvik_sleep_context.reset(before)


@pytest.fixture(autouse=True, scope="module")
def no_global_context():
    """What one file of tests has configured counts nothing in the next."""
    yield
    GlobalContext.clear()


@pytest.fixture(scope="session")
def running_cloud():
    cloud = LocalCloud(BUILD)
    yield cloud
    cloud.close()


@pytest.fixture
def cloud(running_cloud):
    running_cloud.clear()
    return running_cloud


@pytest.fixture
def script(tmp_path):
    """Runs a script as a user would, in a folder of its own."""
    started = []

    def start(text, **environment):
        (tmp_path / "script.py").write_text(textwrap.dedent(text))
        started.append(subprocess.Popen(
            [sys.executable, "script.py"], cwd=tmp_path, stdout=subprocess.PIPE, stderr=subprocess.PIPE, text=True,
            env={**os.environ, "PYTHONPATH": str(BUILD / "python"), "TARVIK__HOME_DIR": str(tmp_path / "home"),
                 **environment}))
        return started[-1]

    def run(text, **environment):
        process = start(text, **environment)
        process.out, process.err = process.communicate(timeout=180)
        return process

    run.start = start
    run.folder = tmp_path
    yield run
    for process in started:
        process.kill()  # what a failed test has left
        process.wait()


@pytest.fixture
def display():
    server = subprocess.Popen(["Xvfb", "-displayfd", "1", "-screen", "0", "800x600x24", "-nolisten", "tcp"],
                              stdout=subprocess.PIPE, stderr=subprocess.DEVNULL, text=True)
    yield ":" + server.stdout.readline().strip()
    server.terminate()
    server.wait()


class MailServers:
    """The servers of tests/support/mail_servers.py. Tests take users of their own."""

    def __init__(self, folder):
        self.folder = folder
        script = Path(__file__).parents[1] / "support/mail_servers.py"
        self._process = subprocess.Popen(["/usr/bin/python3", script, folder])
        while not (folder / "ready.json").exists():
            assert self._process.poll() is None
            time.sleep(0.02)
        self.ports = json.loads((folder / "ready.json").read_text())

    def imap(self, user):
        return dict(server="localhost", port=self.ports["imap"], username=user, password="secret", unencrypted=True)

    def smtp(self):
        return dict(server="localhost", port=self.ports["smtp"], username="ann@example.com", password="secret",
                    starttls=False, unencrypted=True)

    def send_to(self, user, subject, *files):
        """Puts a mail into the user's inbox, with files, attachments or the names of attached mails."""
        attachments = [EmailAttachment.from_email_bytes(file.encode(), file) if isinstance(file, str) else file
                       for file in files]
        mail, _ = create_mime_email(f"{user}@example.com", subject, "Hello", "jan@example.com", attachments)
        for part in ("", "new", "cur", "tmp"):
            folder = self.folder / "mail" / user / part
            folder.mkdir(exist_ok=True)
            folder.chmod(0o777)
        file = self.folder / "mail" / user / "new" / f"{time.time_ns()}.test"
        file.write_bytes(mail.as_bytes())
        file.chmod(0o666)

    def take_sent(self):
        files = sorted((self.folder / "sent").glob("*.json"))
        mails = [json.loads(file.read_text()) for file in files]
        for file in files:
            file.unlink()
        return mails

    def close(self):
        self._process.terminate()
        self._process.wait()


@pytest.fixture(scope="session")
def servers():
    with tempfile.TemporaryDirectory() as folder:  # which other users may read, as the mail server is one
        servers = MailServers(Path(folder))
        yield servers
        servers.close()
