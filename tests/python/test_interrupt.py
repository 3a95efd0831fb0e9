import os
import signal
import socket
import subprocess
import sys
import time
from pathlib import Path

import pytest

SCRIPT = """
import os
from tarvik.core.utils.api_client import CloudClient, CloudClientOptions
from tarvik.core.utils.common import tarvik_sleep, wait_for_conditions

client = CloudClient(CloudClientOptions(host=os.environ["SERVER"], client_id="a", api_key="b", token_folder="."))
try:
    print("waiting", flush=True)
    {wait}
except Exception as error:
    print("taken for a failure:", error)
except KeyboardInterrupt:
    print("interrupted")
"""


@pytest.mark.parametrize("wait", [
    "tarvik_sleep(600)",
    "wait_for_conditions([lambda: True], 600, 'too long')",
    "client.get_profile()",
])
def test_ctrl_c_ends_a_long_wait(script, wait):
    with socket.create_server(("127.0.0.1", 0)) as silent_server:
        process = script.start(SCRIPT.format(wait=wait), SERVER=f"http://127.0.0.1:{silent_server.getsockname()[1]}")
        assert process.stdout.readline() == "waiting\n"
        time.sleep(0.3)  # into the wait
        process.send_signal(signal.SIGINT)
        assert process.communicate(timeout=60) == ("interrupted\n", "")


CLEANS_UP = """
import os, pathlib, re, time, urllib.error, urllib.request
settings = pathlib.Path(os.environ["TARVIK__USER_CONFIG_PATH"])
server, = re.findall("http://[0-9.:]+", settings.read_text())
try:
    print("working", flush=True)
    time.sleep(60)
except KeyboardInterrupt:
    time.sleep(0.5)  # in which the server would end
    try:
        urllib.request.urlopen(server)
    except urllib.error.HTTPError:
        pass  # an answer all the same
    print("answered", settings.exists())
"""


def test_the_local_server_outlives_ctrl_c():
    """It reaches all programs of a terminal, and a scenario that cleans up may still have to see."""
    process = subprocess.Popen([Path(__file__).parents[2] / "tools/with-local-cloud", sys.executable, "-c", CLEANS_UP],
                               stdout=subprocess.PIPE, text=True, start_new_session=True)
    assert process.stdout.readline() == "working\n"
    os.killpg(process.pid, signal.SIGINT)
    assert process.communicate(timeout=30)[0] == "answered True\n"
