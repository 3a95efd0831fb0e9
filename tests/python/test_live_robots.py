"""Robots on real targets, made and used as scripts do it."""
import json
import os
import subprocess
import sys
import urllib.request
from pathlib import Path
from types import SimpleNamespace

import pytest
import yaml

import tarvik
from tarvik.core.utils.global_context import GlobalContext

SUPPORT = Path(__file__).parents[1] / "support"


@pytest.fixture
def form():
    """The display on which a form waits."""
    server = subprocess.Popen(["Xvfb", "-displayfd", "1", "-screen", "0", "800x600x24", "-nolisten", "tcp"],
                              stdout=subprocess.PIPE, stderr=subprocess.DEVNULL, text=True)
    display = ":" + server.stdout.readline().strip()
    window = subprocess.Popen([sys.executable, SUPPORT / "form_window.py"], env={"DISPLAY": display})
    yield display
    for process in window, server:
        process.terminate()
        process.wait()


def test_a_script_fills_in_a_form(script, cloud, form):
    (script.folder / "config.yaml").write_text(yaml.safe_dump({
        "vision_server": {"hostname": cloud.url},
        "credentials": {"client_id": cloud.client_id, "api_key": cloud.api_key, "token_folder": str(script.folder)},
        "cache": {"folder": str(script.folder)},
        "streaming": {"enabled": False},
    }))
    run = script("""
        import tarvik

        robot = tarvik.create_desktop_robot()
        robot.wait_for(tarvik.Button("Save"))
        robot.type_text(tarvik.Input("Name"), "Ada Lovelace")
        robot.click(tarvik.Button("Save"))
        print(robot.get(tarvik.Text("Saved Ada Lovelace")).text)
        try:
            robot.click(tarvik.Button("Delete"))
        except tarvik.SearchObjectError as error:
            print(error)
    """, DISPLAY=form)
    assert run.out.splitlines() == ["Saved Ada Lovelace", "Object <Button 'Delete' FindMethod.AUTO/> not found"], run.err


@pytest.fixture
def context():
    yield GlobalContext.new()
    GlobalContext.clear()


TITLE = "return document.title"


def test_a_browser_opens_as_it_was_ordered(context):
    robot = tarvik.create_web_robot(headless=True, resolution=(640, 480), webdriver_type="Chrome",
                                    additional_args=["--no-sandbox"], global_context=context)
    assert robot.device_specs.browser_settings == [
        "--start-maximized", "--disable-infobars", "--disable-gpu", "--no-sandbox", "--headless",
        "--window-size=640,480", "--force-device-scale-factor=1.0", "--high-dpi-support=1.0"]
    robot.go_to_url("data:text/html,<title>first</title>", wait=False)
    robot.go_to_url_in_new_tab("data:text/html,<title>second</title><h1>Second")
    assert robot.execute_script(TITLE) == "second"
    with robot.switch_tab(0):
        assert robot.execute_script(TITLE) == "first"
    assert robot.execute_script(TITLE) == "second"


def test_a_robot_joins_the_browser_of_a_script(context, tmp_path):
    driver = subprocess.Popen(["chromedriver", "--port=0"], stdout=subprocess.PIPE, text=True,
                              env={**os.environ, "TMPDIR": str(tmp_path)})  # it leaves files there
    try:
        port = next(line.split()[-1].rstrip(".") for line in driver.stdout if "started successfully on port" in line)
        url = f"http://127.0.0.1:{port}"
        order = {"capabilities": {"alwaysMatch": {"goog:chromeOptions": {"args": ["--headless", "--no-sandbox"]}}}}
        with urllib.request.urlopen(f"{url}/session", json.dumps(order).encode()) as answer:
            session = json.load(answer)["value"]["sessionId"]
        script_driver = SimpleNamespace(command_executor=SimpleNamespace(_url=url), session_id=session)
        robot = tarvik.connect_to_webdriver(script_driver, global_context=context)
        robot.go_to_url("data:text/html,<title>joined</title>", wait=False)
        assert robot.execute_script(TITLE) == "joined"
        robot.close()
        urllib.request.urlopen(urllib.request.Request(f"{url}/session/{session}", method="DELETE")).close()
    finally:
        driver.terminate()
        driver.wait()
