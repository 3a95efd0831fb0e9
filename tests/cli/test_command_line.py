import pathlib
import re
import subprocess

import pytest

from conftest import BUILD


@pytest.mark.parametrize("words, message", [
    (["confg"], "No such command 'confg'. Did you mean 'config'?"),
    (["config", "set", "--valu", "1"], "No such option '--valu'. Did you mean '--value'?"),
    (["config", "set", "-k", "a"], "Missing option '-v' / '--value'."),
    (["config", "set", "-k"], "Option '-k' requires an argument."),
    (["config", "print", "--raw=1"], "Option '--raw' does not take a value."),
    (["config", "paths", "here"], "Got unexpected extra argument 'here'."),
    (["config", "validate", "-c", "none.yaml"], "File 'none.yaml' does not exist."),
])
def test_says_what_is_wrong_with_a_line(tool, words, message):
    report = tool(*words, status=2)
    assert message in report and report.startswith("Usage: tarvik ") and " --help' for help." in report


def test_takes_options_in_all_their_forms(tool):
    for words in (["-k", "a", "-vno"], ["--key=a", "--value=no"], ["-ka", "-v", "no"]):
        tool("config", "set", *words)
    assert tool("config", "print", "-vr") == tool("config", "print", "--raw", "--verbose")


def test_shows_help_without_loading_the_runtime(tool):
    assert "login" in tool("config") and tool("config", "--help") == tool("config")
    assert "  --help " in tool("deploy", "reader-client", "--help")  # whose -h is the host
    loaded = subprocess.run(["ldd", BUILD / "bin/tarvik"], capture_output=True, text=True).stdout
    assert "opencv" not in loaded and "libtarvik" not in loaded


def test_each_command_does_something():
    root = pathlib.Path(__file__).parents[2]
    titles = re.findall(r"^#+ tarvik (.+)$", (root / "docs/command_line.md").read_text(), re.MULTILINE)
    typed = {title for title in titles if not any(other.startswith(title + " ") for other in titles)} - {"version"}
    handled = {name for module in (root / "src/cli").glob("*/module.cpp")
               for name in re.findall(r'\{"([a-z0-9 -]+)", ', module.read_text())}
    assert typed == handled
