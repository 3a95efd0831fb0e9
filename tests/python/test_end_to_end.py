"""What a user sees: a script that works, and what it says when something is wrong."""

import json
import re

import pytest

CONFIGURATION = """
credentials: {{client_id: tester, api_key: {api_key}}}
vision_server: {{hostname: "{url}"}}
logger: {{logging_levels: {{tarvik: debug}}}}
"""

SCRIPT = """
import numpy
import tarvik
from tarvik.core.utils.api_client import CloudClient, CloudClientOptions, UIRecognitionRequest
from tarvik.core.utils.global_context import GlobalContext
from tarvik.core.utils.logging import Image
from tarvik.core.utils.metrics import ScenarioInfo
from tarvik.core.utils.steps import StepsRunHandler

log = tarvik.get_logger_advanced("form", "static-1")


class Form:
    def __init__(self):
        self.info = ScenarioInfo()
        self.context = GlobalContext.new(metrics_storage=self.info.metrics)
        tarvik.init_logging(global_context=self.context)
        self.steps_run_handler = StepsRunHandler(self.info.metrics)
        self.client = CloudClient(CloudClientOptions.from_tarvik_config(self.context.tarvik_config), self.info.metrics)
        self.context.register_scenario(self)

    @tarvik.step
    def look(self):
        screen = numpy.full((120, 200, 3), 240, numpy.uint8)
        found = self.client.post_ui_recognition(UIRecognitionRequest(image=screen, call_ocr=True, call_ouir=False))
        log.info("%d texts", len(found.ocr_boxes), image=Image(screen).draw_boxes(found.ocr_boxes), data=found.ocr_boxes)
        return found.ocr_boxes

    @tarvik.step(metric="forms")
    def fill_in(self, boxes):
        log.warning("Typing %s at %s", tarvik.Secret("hunter2"), boxes[0].center_point)

    def close(self):
        self.steps_run_handler.finish()
        self.info.set_end_time()
        run = self.context.script_run_log_folder
        stats = run.parents[1] / "stats" / run.name
        stats.mkdir(parents=True)
        (stats / "steps.json").write_text(self.steps_run_handler.root_step.model_dump_json(indent=2))
        (stats / "metrics.json").write_text(self.info.model_dump_json(indent=2))
        self.context.unregister_scenario(self)


form = Form()
form.fill_in(form.look())
form.close()
"""


@pytest.fixture
def configured(script):
    def write(url, api_key="a key for tests"):
        (script.folder / "config.yaml").write_text(CONFIGURATION.format(url=url, api_key=api_key))
        return script
    return write


def test_a_run_leaves_its_folder(configured, cloud):
    cloud.answer("/v1/detect", {"ocr_boxes": [{"x_min": 10, "y_min": 20, "x_max": 60, "y_max": 40, "text": "Name"}]})
    script = configured(cloud.url)
    run = script(SCRIPT)
    assert run.returncode == 0 and "Typing" in run.err, run.err

    folder, = (script.folder / "logs/runs").iterdir()
    assert re.fullmatch(r"run--[\d_]+-[\d_]+_[+-]\d{4}--script--[0-9a-f]{32}", folder.name)
    debug = (folder / "log_MainProcess_debug.txt").read_text()
    info = (folder / "log_MainProcess_info.txt").read_text()
    assert "1 texts -- image in debug folder\n[<BoundBox" in debug.replace("[ <", "[<")
    assert "sending request" in debug and "Typing" in info and "sending request" not in info
    assert re.search(r"\|            2 \|   static-1 \| .* Typing Secret\('\*{8}'\) at ", debug)
    assert [path.name.partition("_tarvik.")[2] for path in (folder / "images").iterdir()] == ["form_INFO.png"]

    stats = script.folder / "logs/stats" / folder.name
    steps, metrics = (json.loads((stats / name).read_text()) for name in ("steps.json", "metrics.json"))
    assert [step["name"] for step in steps["sub_steps"]] == ["look", "fill_in"]
    assert metrics["metrics"]["api_ocr_calls"] == 1 and metrics["metrics"]["additional_metrics"]["forms"]["total_count"] == 1

    everything = run.out + run.err + "".join(path.read_text() for path in script.folder.rglob("*.txt"))
    token = json.loads((script.folder / "home/api_cloud_token.json").read_text())["access_token"]
    assert not [secret for secret in ("hunter2", "a key for tests", token) if secret in everything]


def the_error(run):
    error, = re.findall(r"^[\w.]+Error: .*", run.err, re.M)
    assert run.returncode == 1
    return error


def test_a_wrong_key_gives_one_clear_error(configured, cloud):
    run = configured(cloud.url, api_key="wrong-key-of-17")(SCRIPT)
    assert "HTTPResponseError: Error '401 Unauthorized' for" in the_error(run)
    assert "the API key is wrong" in the_error(run) and "wrong-key-of-17" not in run.out + run.err


def test_a_dead_server_gives_one_clear_error(configured):
    run = configured("http://127.0.0.1:9")("""
from tarvik.core.utils.common import tarvik_sleep_context
tarvik_sleep_context.set(lambda seconds: None)
""" + SCRIPT)
    assert "HttpUnreachableError: No answer from 'http://127.0.0.1:9/v1/" in the_error(run)


@pytest.mark.parametrize("text, message", [
    ("vision_server: {max_cache: many}", "vision_server.max_cache"),
    ("vision_server: [", "config.yaml"),
])
def test_a_broken_configuration_names_its_file(script, text, message):
    (script.folder / "config.yaml").write_text(text)
    run = script(SCRIPT)
    assert message in the_error(run) and "config.yaml" in run.err and not (script.folder / "logs").exists()
