import ast
import os
import subprocess
import sys

import pytest

from conftest import BUILD


@pytest.fixture
def project(tool):
    tool("create", "project", "--no-pre-commit")
    for _ in range(2):
        tool("create", "scenario", "--story-folder", "src")
    return tool


def test_only_adds_to_a_project(project):
    folder = project.folder
    (folder / "src/story_09").touch()  # a file, which counts nothing
    (folder / "README.md").write_text("ours")
    (folder / "requirements.txt").unlink()
    project("create", "project", "--no-pre-commit")
    project("create", "scenario", "--story-folder", "src")
    assert (folder / "README.md").read_text() == "ours"
    assert (folder / "requirements.txt").read_text() == f"tarvik=={project('version')}"
    assert (folder / "src/story_03/main_story_03.py").exists()


@pytest.mark.parametrize("folder, story", [("src", "story_03"), ("src/office", "story_01")])
def test_a_new_scenario_runs(project, folder, story):
    (project.folder / folder).mkdir(exist_ok=True)
    project("create", "scenario", "--story-folder", folder)
    script = project.folder / folder / story / f"main_{story}.py"
    script.write_text(script.read_text().replace('robot = self.robot("browser")', 'print("at work")')
                      .replace('        robot.go_to_url("https://example.com")\n', ""))
    module = f"{folder.replace('/', '.')}.{story}.{script.stem}"
    run = subprocess.run([sys.executable, "-m", module], cwd=project.folder, text=True,
                         env={**project.environment, "PYTHONPATH": str(BUILD / "python")}, capture_output=True)
    assert run.returncode == 0 and "at work" in run.stdout, run.stderr


def test_keeps_accounts_out_of_the_repository(project):
    subprocess.run(["git", "init", "-q"], cwd=project.folder, check=True)
    project("config", "set", "-k", "credentials", "-k", "api_key", "-v", "marked", "-o", ".")
    (project.folder / ".env_server").write_text("POSTGRES_PASSWORD=marked\n")
    subprocess.run(["git", "add", "."], cwd=project.folder, check=True)
    found = subprocess.run(["git", "grep", "--cached", "-l", "-e", "marked", "-e", "Settings that all"],
                           cwd=project.folder, capture_output=True, text=True)
    assert found.stdout.split() == ["data/main_config.yaml"]


def test_installs_the_hooks_first(tool):
    assert "pre-commit is not installed" in tool("create", "project", status=1)
    hooks = tool.folder / "programs/pre-commit"
    hooks.parent.mkdir()
    hooks.write_text("#!/bin/sh\necho \"$1 in $(pwd)\"; exit 3\n")
    hooks.chmod(0o755)
    tool.environment["PATH"] = f"{hooks.parent}:{os.environ['PATH']}"
    assert "exit status 3" in tool("create", "project", status=1)
    assert not (tool.folder / "src").exists()
    hooks.write_text("#!/bin/sh\ntest \"$1\" = install\n")
    tool("create", "project")
    assert (tool.folder / "src").exists()


ODD = """O'Brien's "night" \\ run"""


def values(file):
    return [node.value for node in ast.walk(ast.parse(file.read_text())) if isinstance(node, ast.Constant)]


def test_flows_hold_any_text_as_it_is(project):
    flows = project.folder / "flows"
    project("create", "prefect-v1-flow", "-sp", "src/story_01/main_story_01.py", "-pp", ODD, "-pf", ODD, "-pe", ODD)
    production, test = (values(flows / f"main_story_01_{kind}.py") for kind in ("prod", "test"))
    assert production.count(ODD) == 3 and {"main", "0", "src/story_01/main_story_01.py"} <= {*production}
    assert test.count(ODD) == 2 and {f"[TEST] {ODD}", "develop", "1"} <= {*test}

    project("create", "prefect-v3-flow", "-f", "flows", "-s", "src/story_02/main_story_02.py", "-n", ODD, "-d",
            "-b", "feature/x")
    flow = flows / "flow_main_story_02_feature_x_debug.py"
    assert {ODD, "feature/x", "feature/x_debug", "src.story_02.main_story_02", f"flows/{flow.name}:main", None} \
        <= {*values(flow)}


def test_refuses_scripts_outside_of_a_project(project):
    (project.folder / "other.py").touch()
    assert "must contain a 'src' directory" in project(
        "create", "prefect-v1-flow", "-sp", "other.py", "-pp", "p", "-pf", "f", "-pe", "e", status=2)
    assert "are not in the same project" in project(
        "create", "prefect-v3-flow", "-f", "/usr", "-s", "other.py", "-n", "n", status=1)
