import json
import re
import subprocess
from pathlib import Path

import pytest
import yaml

DOCS = Path(__file__).parents[2] / "docs"

KEY = "k" * 171


def settings(tool):
    return yaml.safe_load((tool.home / "config.yaml").read_text())


@pytest.mark.parametrize("keys, text, stored", [
    ("logger max_disk_size", "750MB", 750_000_000),
    ("logger buffer text_enabled", "TRUE", True),
    ("cross_validation_retries", "007", 7),
    ("logger log_folder", "/data/logs", "/data/logs"),
])
def test_stores_a_setting_as_what_it_reads_like(tool, keys, text, stored):
    (tool.home / "config.yaml").write_text("streaming: {enabled: false}\n")
    tool("config", "set", *(word for key in keys.split() for word in ("-k", key)), "-v", text)
    found = settings(tool)
    assert found.pop("streaming") == {"enabled": False}
    for key in keys.split():
        found = found[key]
    assert found == stored and type(found) is type(stored)
    assert (tool.home / "config.yaml").stat().st_mode & 0o777 == 0o600


@pytest.mark.parametrize("words, message", [
    (["-k", "credentials", "-k", "client_id", "-v", "12345"], "client_id"),
    (["-k", "cross_validation_retries", "-v", "-3"], "cross_validation_retries"),
])
def test_refuses_what_the_settings_refuse_and_writes_nothing(tool, words, message):
    assert message in tool("config", "set", *words, status=1)
    assert not (tool.home / "config.yaml").exists()


def test_keeps_a_file_that_holds_no_settings(tool):
    (tool.folder / "notes.yaml").write_text("- milk\n")
    assert "notes.yaml" in tool("config", "set", "-k", "cross_validation_retries", "-v", "1", "-o", "notes.yaml", status=1)
    assert (tool.folder / "notes.yaml").read_text() == "- milk\n"


def test_shows_settings_without_secrets(tool):
    tool("config", "set", "-k", "logger", "-k", "max_disk_size", "-v", "750MB")
    for secret in (["credentials", "api_key"], ["streaming", "access_token"]):
        tool("config", "set", "-k", secret[0], "-k", secret[1], "-v", "marked")
    tool("config", "set", "-k", "database", "-k", "connection_url", "-v", "postgresql://me:marked@host/runs")
    assert json.loads(tool("config", "print"))["logger"] == {"max_disk_size": "750.00 MB"}
    raw = tool("config", "print", "--raw", "--verbose")
    assert json.loads(raw)["logger"]["max_disk_size"] == 750_000_000
    everything = raw + tool("config", "print") + "".join(
        tool("config", "get", "-k", section) for section in ("credentials", "streaming", "database"))
    assert "marked" not in everything and "********" in everything
    assert tool("config", "get", "-k", "logger", "-k", "max_disk_size") == \
        "key=('logger', 'max_disk_size') value=750000000\n"
    assert tool("config", "get", "-k", "nothing") == "key=('nothing',) not found in configuration.\n"


def test_takes_the_key_that_the_docs_make(tool, cloud):
    recipe, = re.findall("^export TARVIK_CLOUD_.*$", (DOCS / "local_cloud.md").read_text(), re.MULTILINE)
    key = subprocess.run(["bash", "-c", f"{recipe}\necho -n $TARVIK_CLOUD_API_KEY"], capture_output=True,
                         text=True).stdout
    (tool.home / "config.yaml").write_text(f"vision_server: {{hostname: {cloud.url}}}\n")
    cloud.answer("/v1/auth/token", {"access_token": "t", "expiration": "2099-01-01T00:00:00Z"})
    cloud.answer("/v1/auth/profile", {"username": "me", "email": "me@example.com", "role": "user", "scopes": [],
                                      "connection_limit": 1})
    assert "successful" in tool("config", "login", "-c", "me", "-k", key)


def test_signs_in_and_out(tool, cloud):
    (tool.home / "config.yaml").write_text(f"vision_server: {{hostname: {cloud.url}}}\n")
    token = tool.home / "api_cloud_token.json"
    cloud.answer("/v1/auth/token", {"access_token": "t", "expiration": "2099-01-01T00:00:00Z"})
    cloud.answer("/v1/auth/profile", {"username": "eva", "email": "eva@example.com", "role": "user", "scopes": [],
                                      "connection_limit": 1})
    assert tool("config", "login", "-c", "eva", "-k", KEY) == \
        "Welcome eva@example.com! Validation of API credentials successful!\n"
    assert settings(tool)["credentials"] == {"client_id": "eva", "api_key": KEY} and token.exists()

    cloud.clear()
    cloud.answer("/v1/auth/token", {"detail": "unknown"}, status=401)
    assert "Validation of API credentials failed: " in tool("config", "validate", status=1)
    assert token.exists()

    assert tool("config", "logout") == f"Removed token file '{token}'\n"
    assert settings(tool)["credentials"] == {"client_id": "", "api_key": ""} and not token.exists()
    assert "Client ID is required" in tool("config", "validate", status=1)
