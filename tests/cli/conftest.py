import os
import subprocess
import sys
from pathlib import Path

import pytest

sys.path.append(str(Path(__file__).parents[1] / "support"))

from local_cloud import LocalCloud

BUILD = Path(os.environ["TARVIK_BUILD"])


class Tool:
    """Runs tarvik as a user would, in a folder and a home of its own."""

    def __init__(self, folder):
        self.folder = folder
        self.home = folder / "home"
        self.environment = {**os.environ, "TARVIK__HOME_DIR": str(self.home)}

    def __call__(self, *words, input="", status=0):
        done = subprocess.run([BUILD / "bin/tarvik", *map(str, words)], cwd=self.folder, env=self.environment,
                              input=input, capture_output=True, text=True, timeout=120)
        assert done.returncode == status, done.stdout + done.stderr
        return done.stdout if status == 0 else done.stderr


@pytest.fixture
def tool(tmp_path):
    (tmp_path / "home").mkdir()
    return Tool(tmp_path)


@pytest.fixture(scope="session")
def running_cloud():
    cloud = LocalCloud(BUILD)
    yield cloud
    cloud.close()


@pytest.fixture
def cloud(running_cloud):
    running_cloud.clear()
    return running_cloud
