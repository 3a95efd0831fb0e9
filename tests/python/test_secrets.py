"""The secrets of exported scripts."""
import pytest
import tarvik
from tarvik.modules import secrets

PORTAL = "{{SECRET:portal}}"


@pytest.fixture(autouse=True)
def file(tmp_path, monkeypatch):
    """The file of a machine that has no password store."""
    monkeypatch.setattr(secrets, "FILE", tmp_path / "secrets")
    monkeypatch.setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nowhere")

    def write(text, mode=0o600):
        secrets.FILE.write_text(text)
        secrets.FILE.chmod(mode)
    return write


@pytest.mark.parametrize("line, text", [
    ("portal: hunter2", "hunter2"),
    ("portal: 01067", "01067"),
    ("portal: a: 'b' # c", "a: 'b' # c"),
    ("portal:", ""),
    ("portal2: no\r\nportal: yes\r\n", "yes"),
])
def test_a_line_of_the_file_holds_a_secret_as_it_is(file, line, text):
    file(f"other: x\n{line}\n")
    assert secrets.load_secrets("x", {PORTAL: ""}) == {PORTAL: tarvik.Secret(text)}


def test_a_script_that_lacks_secrets_hears_of_all_of_them_at_once(file):
    file("door: 1234\n")
    variables = {"given": "by the caller"}
    with pytest.raises(RuntimeError) as failure:
        secrets.load_secrets("x", {PORTAL: "Type Text", "{{SECRET:door}}": ""}, variables, ["key", "given"])
    assert "'portal' for 'Type Text', 'key'." in str(failure.value)
    assert str(secrets.FILE) in str(failure.value)
    assert "1234" not in str(failure.value)
    assert variables == {"given": "by the caller"}

    file("portal: hunter2\nkey: k\n")
    given = "put in by another program"
    found = secrets.load_secrets("x", {PORTAL: "Type Text", given: ""}, variables, ["key", "given"])
    assert variables == {"given": "by the caller", "key": tarvik.Secret("k")}
    assert found == {PORTAL: tarvik.Secret("hunter2"), given: tarvik.Secret(given)}


def test_a_file_that_others_may_read_is_refused(file):
    file("portal: hunter2\n", 0o640)
    with pytest.raises(PermissionError, match="chmod 600"):
        secrets.load_secrets("x", {PORTAL: ""})


def test_a_placeholder_is_no_secret():
    """Nor does it become one: a page could show it, to get what it stands for."""
    with pytest.raises(ValueError, match="Export the scenario anew"):
        tarvik.Secret(PORTAL)
