import signal
import socket
import time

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
