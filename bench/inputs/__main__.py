"""How long a robot's inputs take, and whether their effect is there when they return, on pages and programs that others
have made; beside them Playwright, which has to be told what to wait for. From the folder of the project:

    apt-get install featherpad galculator geany mousepad npm xterm
    tools/with-local-cloud /usr/bin/python3 bench/inputs
"""

import functools
import http.server
import json
import shutil
import subprocess
import sys
import tempfile
import threading
import time
from pathlib import Path

import tarvik
from tarvik import BoundBox
from tarvik.core.utils.global_context import GlobalContext

HERE = Path(__file__).parent
sys.path.append(str(HERE.parent))
from x11 import Display  # noqa: E402

PACKAGES = ["playwright-core@1", "jquery-ui-dist@1", "jsgrid@1", "swagger-ui-dist@5"]
PROGRAMS = ["mousepad", "featherpad", "galculator", "geany", "xterm"]
API = {"openapi": "3.0.0", "info": {"title": "Shop", "version": "1"},
       "paths": {"/goods": {"get": {"responses": {"200": {"description": "All goods"}}}}}}
# Seconds that are promised: beyond those that the page needs for the effect, and where there is none.
BEYOND_EFFECT, WITHOUT_EFFECT, WITHOUT_EFFECT_ON_DESKTOPS = 0.5, 1.5, 3


class Pages(http.server.SimpleHTTPRequestHandler):
    def do_GET(self):
        answers = {"/api.json": API, "/goods": [{"name": "Lamp"}],
                   "/swagger-ui-dist/swagger-initializer.js": "onload = () => SwaggerUIBundle({url: '/api.json', dom_id: "
                                                              "'#swagger-ui', presets: [SwaggerUIBundle.presets.apis]})"}
        if self.path == "/goods":
            time.sleep(1.5)
        if self.path not in answers:
            return super().do_GET()
        answer = answers[self.path]
        self.send_response(200)
        self.send_header("Content-Type", "text/javascript" if isinstance(answer, str) else "application/json")
        self.end_headers()
        self.wfile.write((answer if isinstance(answer, str) else json.dumps(answer)).encode())

    def log_message(self, *_):
        pass


def seconds_of(work):
    start = time.monotonic()
    work()
    return time.monotonic() - start


def row(where, what, seconds, limit, is_right, beside=""):
    verdict = "TOO EARLY" if not is_right else "" if limit is None or seconds <= limit else "TOO SLOW"
    print(f"{where:12} {what:44} {seconds:5.2f}  {beside:>10}  {verdict}", flush=True)
    return not verdict


def pages(context, folder):
    subprocess.run(["npm", "install", "--silent", "--ignore-scripts", "--prefix", folder, *PACKAGES], check=True)
    handler = functools.partial(Pages, directory=folder + "/node_modules")
    server = http.server.ThreadingHTTPServer(("127.0.0.1", 0), handler)
    threading.Thread(target=server.serve_forever, daemon=True).start()
    address = f"http://127.0.0.1:{server.server_port}"
    others = iter(json.loads(subprocess.run(
        ["node", HERE / "playwright.mjs", folder, HERE / "steps.json", address], check=True, stdout=subprocess.PIPE).stdout))

    robot = tarvik.create_web_robot(headless=True, resolution=(1280, 900), global_context=context)
    for page in json.loads((HERE / "steps.json").read_text()):
        name = page["page"].split("/")[1]
        open_page = functools.partial(robot.go_to_url, address + page["page"])
        yield row(name, "open", seconds_of(open_page), None, True, f"{next(others):.2f}")
        yield row(name, "open again", seconds_of(open_page), None, True, f"{next(others):.2f}")
        for what, where, result in page["steps"]:
            box = robot.execute_script(f"""
                const element = document.querySelector({json.dumps(where)});
                element.scrollIntoView({{block: "center"}});
                const {{left, top, width, height}} = element.getBoundingClientRect();
                return [left, top, left + width, top + height].map(Math.round)""")
            robot.get_stable_screen()
            element = BoundBox(*box)
            work = (functools.partial(robot.type_text, element, what[5:]) if what.startswith("type ")
                    else functools.partial(robot.click, element))
            seconds = seconds_of(work)
            needed = next(others)
            yield row(name, f"{what} {where}", seconds, WITHOUT_EFFECT if result == "true" else needed + BEYOND_EFFECT,
                      robot.execute_script(f"return {result}"), f"{needed:.2f}")
    robot.close()


def programs(context):
    key = tarvik.key
    inputs = {
        "type a text": lambda robot: robot.type_text("Hello"),
        "select it": lambda robot: robot.key_shortcut(key.LEFT_CONTROL.KEY_A),
        "copy it, which shows nothing": lambda robot: robot.key_shortcut(key.LEFT_CONTROL.KEY_C),
        "open a menu": lambda robot: robot.key_shortcut(key.LEFT_ALT.KEY_F),
        "close it": lambda robot: robot.key_press(key.ESCAPE),
        "close nothing": lambda robot: robot.key_press(key.ESCAPE),
        "open a dialog": lambda robot: robot.key_shortcut(key.LEFT_CONTROL.KEY_S),
        "leave it": lambda robot: robot.key_press(key.ESCAPE),
    }
    with Display("1000x700x24"):
        desktop = subprocess.Popen(["openbox"], stderr=subprocess.DEVNULL)
        time.sleep(1)
        robot = tarvik.create_desktop_robot(global_context=context)
        for program in filter(shutil.which, PROGRAMS):
            process = []
            yield row(program, "start", seconds_of(lambda: process.append(robot.start_process(program))), None, True)
            for what, work in inputs.items():
                seconds = seconds_of(lambda: work(robot))
                then = robot.get_current_screen()
                time.sleep(1)
                is_right = is_like(then, robot.get_current_screen())
                yield row(program, what, seconds, WITHOUT_EFFECT_ON_DESKTOPS if "type" not in what else None, is_right)
            robot.terminate_process(process[0])
        robot.close()
        desktop.terminate()


def is_like(before, after):
    """But for a cursor that blinks."""
    rows, columns = (before != after).any(axis=2).nonzero()
    return not len(rows) or columns.max() - columns.min() < 3


def main():
    context = GlobalContext.new()
    print(f"{'':12} {'':44} {'s':>5}  {'Playwright':>10}")
    with tempfile.TemporaryDirectory() as folder:
        results = [*pages(context, folder), *programs(context)]
    context.close()
    print(f"\n{results.count(True)} of {len(results)} inputs keep what is promised.")
    return all(results)


sys.exit(0 if main() else 1)
