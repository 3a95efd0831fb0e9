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
def form(display):
    """The display on which a form waits."""
    window = subprocess.Popen([sys.executable, SUPPORT / "form_window.py"], env={"DISPLAY": display})
    yield display
    window.terminate()
    window.wait()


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


def test_a_robot_works_on_without_a_reader_of_its_console_and_in_another_folder(script):
    run = script("""
        import os
        import tarvik
        from tarvik.core.utils.global_context import GlobalContext

        reader, console = os.pipe()
        os.dup2(console, 1)
        os.close(reader)  # as `| head` does
        context = GlobalContext.new()
        tarvik.init_logging(global_context=context)
        os.makedirs("elsewhere")
        os.chdir("elsewhere")
        robot = tarvik.create_web_robot(headless=True, global_context=context)
        robot.go_to_url("data:text/html,<title>there</title>", wait=False)
        print(robot.execute_script("return document.title"), file=open("title", "w"))
    """)
    assert run.returncode == 0, run.err
    assert (script.folder / "elsewhere/title").read_text() == "there\n"
    logs = {log.parents[3] for log in script.folder.rglob("log_*.txt")}
    assert logs == {script.folder}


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


HALVES = """data:text/html,<style>div { position: fixed; top: 0; width: 50vw; height: 100vh }</style>
<div draggable=true ondragstart="event.dataTransfer.setData('text', 'parcel')"></div>
<div style="left: 50vw" ondragover="event.preventDefault()" ondblclick="document.title += ' double'"
     ondrop="event.preventDefault(); document.title += event.dataTransfer.getData('text')"></div>"""


def test_a_desktop_robot_drags_and_double_clicks_in_a_browser(display, context, monkeypatch):
    monkeypatch.setenv("DISPLAY", display)
    browser = tarvik.create_web_robot(additional_args=["--no-sandbox"], global_context=context)
    browser.go_to_url(HALVES, wait=0.5)
    desktop = tarvik.create_desktop_robot(global_context=context)
    left, right = tarvik.Area(150, 300, 250, 400), tarvik.Area(550, 300, 650, 400)
    desktop.drag(left, right, wait=0.5)
    for _ in range(3):
        desktop.double_click(right, wait=0.6)
    assert browser.execute_script(TITLE) == "parcel double double double"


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
