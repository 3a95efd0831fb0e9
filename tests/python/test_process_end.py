"""A script ends with its own exit code, whatever its threads are doing in the runtime."""
import pytest

DAEMONS = """
import sys, threading, time
import tarvik
from tarvik.core.utils.common import tarvik_sleep, wait_for_conditions

{setup}
def work():
    while True:
        {work}

for _ in range(4):
    threading.Thread(target=work, daemon=True).start()
time.sleep(0.05)
sys.exit(7)
"""
OWN_HANDLER = """
import logging
class Handler(logging.Handler):
    def emit(self, record):
        time.sleep(0.001)
tarvik.get_logger().addHandler(Handler())
"""
SERVER = """
import socket
from tarvik.core.utils.api_client import CloudClient, CloudClientOptions
silent = socket.create_server(("127.0.0.1", 0))
client = CloudClient(CloudClientOptions(host=f"http://127.0.0.1:{silent.getsockname()[1]}", client_id="a", api_key="b",
                                        token_folder="."))
"""


@pytest.mark.parametrize("setup, work", [
    ("", "tarvik_sleep(0.001)"),
    ("", "wait_for_conditions([lambda: True] * 9, 60, '')"),
    ("", "tarvik.get_logger().info('a line')"),
    (OWN_HANDLER, "tarvik.get_logger().info('a line')"),
    (SERVER, "client.get_profile()"),
], ids=["sleep", "conditions", "log", "handler", "request"])
def test_daemon_threads_do_not_change_the_exit_code(script, setup, work):
    for _ in range(5):
        run = script(DAEMONS.format(setup=setup, work=work))
        assert (run.returncode, run.err) == (7, "")
