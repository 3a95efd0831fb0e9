"""A remote machine for the examples: a screen without a monitor, with one window on it."""

import contextlib
import os
import signal
import socket
import subprocess
import tempfile
import time
from pathlib import Path

ACCOUNT = "robot:::c5838454ad845df2ba42816cc7f323a0:::"  # the password is "pass word"
START = '/usr/bin/python3 "$1" & freerdp-shadow-cli /bind-address:127.0.0.1 "/port:$2" "/sam-file:$3" /sec:nla'


@contextlib.contextmanager
def remote_machine():
    """Gives the port on which this machine offers it."""
    with socket.socket() as free:
        free.bind(("127.0.0.1", 0))
        port = free.getsockname()[1]
    with tempfile.TemporaryDirectory() as home:
        accounts = Path(home) / "accounts"
        accounts.write_text(ACCOUNT + "\n")
        machine = subprocess.Popen(
            ["xvfb-run", "-a", "sh", "-c", START, "sh", Path(__file__).parent / "visitors.py", str(port), accounts],
            env=os.environ | {"XDG_CONFIG_HOME": home, "TMPDIR": home}, start_new_session=True,
            stdout=subprocess.DEVNULL, stderr=subprocess.DEVNULL)
        try:
            while machine.poll() is None:
                with contextlib.suppress(ConnectionRefusedError), socket.create_connection(("127.0.0.1", port)):
                    break
                time.sleep(0.1)
            yield port
        finally:
            os.killpg(machine.pid, signal.SIGTERM)
            machine.wait()
