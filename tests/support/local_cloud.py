import json
import os
import subprocess
import urllib.request


class LocalCloud:
    """The local cloud with the answers that a test lays ready."""

    client_id = "tester"
    api_key = "a key for tests"

    def __init__(self, build):
        self._process = subprocess.Popen(
            [build / "bin/tarvik-cloud", "--until-stdin-closes", "--scripted"], stdin=subprocess.PIPE,
            stdout=subprocess.PIPE, text=True,
            env={**os.environ, "TARVIK_CLOUD_CLIENT_ID": self.client_id, "TARVIK_CLOUD_API_KEY": self.api_key})
        self.url = self._process.stdout.readline().strip()

    def answer(self, path, body=None, **more):
        self._control("POST", "/answers", {"path": path, "body": body, **more})

    def requests(self, path):
        return [request for request in self._control("GET", "/requests") if request["path"] == path]

    def clear(self):
        self._control("DELETE", "")

    def close(self):
        self._process.communicate()

    def _control(self, method, path, body=None):
        request = urllib.request.Request(f"{self.url}/control{path}", method=method,
                                         data=json.dumps(body).encode() if body else None)
        with urllib.request.urlopen(request) as response:
            return json.loads(response.read() or "null")
