"""Each script opens a log of its own, so these run as processes."""

import logging
import re
import sys
from datetime import timedelta, timezone

import numpy
import pytest

from tarvik.core.utils.logging.handlers import ImageHandler
from tarvik.core.utils.logging.image import generate_image_logs_from_metadata, get_datetime_from_metadata_file

OPEN = """
import logging
import tarvik
from tarvik.core.utils.global_context import GlobalContext

log = tarvik.get_logger("example")
context = GlobalContext.new()
{before}
tarvik.init_logging("run", context)
"""


def lines(text, word):
    return [line for line in text.splitlines() if word in line]


def test_a_message_stands_once_in_each_place_with_the_line_of_the_script(script):
    run = script(OPEN.format(before="") + """
from datetime import datetime
from tarvik.core.utils.logging.utilities import debug_formatter

own = logging.FileHandler("own.txt", errors="replace")
own.setFormatter(debug_formatter(datetime.now().astimezone().tzinfo))
log.addHandler(own)
print("printed before")
log.info("%d invoices", 3)
print("printed behind")
log.warning("one is missing: \\udce9.pdf")  # the name of a file in another encoding
log.debug("too much to tell")
try:
    {}["total"]
except KeyError:
    log.exception("no total")
""")
    wanted = ["printed before", "3 invoices", "printed behind"]
    assert [word for line in run.out.splitlines() for word in wanted if word in line] == wanted
    assert f"Python version: {sys.version}" in run.out
    assert len(lines(run.err, "one is missing")) == 1 and "WARNING" in run.err and "one is missing" not in run.out
    assert "KeyError: 'total'" in run.err and "too much" not in run.out + run.err

    debug = (script.folder / "run/log_MainProcess_debug.txt").read_text()
    columns = lines(debug, "3 invoices")[0].split(" | ")
    line = 1 + (script.folder / "script.py").read_text().splitlines().index('log.info("%d invoices", 3)')
    assert columns[3] == f"ln {line:3}"
    assert columns[5].strip() == "tarvik.example"
    assert 'File "' in debug and len(lines(debug, "no total")) == 1
    assert lines((script.folder / "own.txt").read_text(), "3 invoices") == lines(debug, "3 invoices")


def test_levels_and_switches_are_shared_with_the_runtime(script):
    run = script(OPEN.format(before='logging.getLogger("tarvik.early").info("a plain logger remembers its level")') + """
logging.getLogger("tarvik.early").info("early")
logging.setLoggerClass(type("Other", (logging.Logger,), {}))  # as some packages do
seen = []
class Seen(logging.Handler):
    def emit(self, record):
        seen.append((record.name, record.getMessage(), record.levelname))
tarvik.get_logger("core").addHandler(Seen())

service = object()
context.register_service(service)                     # the runtime tells of it on DEBUG
logging.getLogger("tarvik.core.GlobalContext").setLevel("DEBUG")
context.unregister_service(service)
with tarvik.disable_logger("core.GlobalContext"):
    context.register_service(service)
tarvik.get_logger("core.mine").info("from the script")
print(len(seen), *seen)
context.close_logging()
print("handlers closed:", not tarvik.get_logger("core").handlers)
""")
    assert len(lines(run.out, "early")) == 1
    assert "2 ('tarvik.core.GlobalContext', 'Service unregistered - <object" in run.out
    assert "('tarvik.core.mine', 'from the script', 'INFO')" in run.out
    debug = (script.folder / "run/log_MainProcess_debug.txt").read_text()
    assert len(lines(debug, "Service unregistered")) == 1 and "Service registered" not in debug


def test_pictures_and_data(script):
    run = script(OPEN.format(before="") + """
import numpy
from tarvik.core.utils.bound_box import BoundBox, Point
from tarvik.core.utils.logging import Image

screen = numpy.full((60, 90, 3), 255, numpy.uint8)
robot = tarvik.get_logger_advanced("robot", "desktop-1")
robot.info("Found %d of 100%%", 1, image=Image(screen).draw_boxes([BoundBox(9, 9, 50, 40), None]).draw_point(Point(5, 5)),
           data=["100%", {"a": 1}])
robot.warning("The same screen", image=screen)
robot.info("No picture", image="text", data=[])
buffered = context.logging_context.image_buffer_handler.buffer
print(len(buffered), "pictures;", buffered[-1][0], numpy.array_equal(buffered[0][1].image, screen))
print("last line:", context.logging_context.text_buffer_handler.buffer[-1])
""")
    assert re.search(r"^2 pictures; .*_tarvik.robot_WARNING.png True$", run.out, re.M)
    assert re.search(r"^last line: .* \|  desktop-1 \| .* \| No picture$", run.out, re.M)
    debug = (script.folder / "run/log_MainProcess_debug.txt").read_text()
    assert "Found 1 of 100% -- image in debug folder\n[ '100%',\n  { 'a': 1}]" in debug
    assert len(list((script.folder / "run/images_metadata").glob("*.png"))) == 1
    names = [path.name.partition("_tarvik.")[2] for path in (script.folder / "run/images").iterdir()]
    assert sorted(names) == ["robot_INFO.png", "robot_WARNING.png"]


def test_a_message_counts_more_than_its_picture(script):
    run = script(OPEN.format(before="") + """
import numpy
robot = tarvik.get_logger_advanced("robot")
screen = numpy.zeros((9, 9, 3), numpy.uint8)
for number, image in enumerate([screen > 0, screen / 2, screen.astype("int32"), screen[5:5], screen]):
    robot.info(f"message {number}", image=image)
log.info("plain", extra={"image": screen > 0})
""")
    debug = (script.folder / "run/log_MainProcess_debug.txt").read_text()
    assert [len(lines(debug, word)) for word in ["message 0", "message 1", "message 2", "message 3", "message 4", "plain"]] == [1] * 6
    assert debug.count("image in debug folder") == 1
    assert len(lines(run.err, "A picture for the log was left out")) == 1


def test_a_configuration_of_the_standard_library_keeps_the_runs_log(script):
    run = script("import logging.config\nimport tarvik\n" + OPEN.format(
        before='logging.config.dictConfig({"version": 1, "loggers": {"tarvik": {"level": "INFO"}}})') + """
log.info("first")
logging.config.dictConfig({"version": 1, "loggers": {"tarvik": {"level": "INFO"}}})
log.info("second")
""")
    debug = (script.folder / "run/log_MainProcess_debug.txt").read_text()
    assert len(lines(debug, "first")) == len(lines(debug, "second")) == 1


def test_the_configuration_sets_the_level_of_any_logger(script):
    (script.folder / "config.yaml").write_text("logger: {logging_levels: {my_module: debug}}")
    run = script("""
import logging, sys
logging.basicConfig(stream=sys.stdout)
""" + OPEN.format(before="") + """
logging.getLogger("my_module").debug("seen")
logging.getLogger("other").debug("hidden")
print(context.logging_context.tarvik_config.logger.logging_levels)
""")
    assert "DEBUG:my_module:seen" in run.out and "hidden" not in run.out
    assert "{'my_module': 'debug'}" in run.out


def test_pictures_can_be_drawn_later(tmp_path):
    handler = ImageHandler(tmp_path)
    for second in range(3):
        picture = numpy.full((9, 9, 3), second, numpy.uint8)
        handler.handle(logging.makeLogRecord({"created": second, "levelno": logging.INFO, "image": picture}))
    generate_image_logs_from_metadata(handler.metadata_dir, handler.image_dir, num_processes=1)
    assert len(list(handler.image_dir.iterdir())) == 3
    first = get_datetime_from_metadata_file(min(handler.metadata_dir.glob("*.json")), timezone(timedelta(hours=2)))
    assert first.isoformat() == "1970-01-01T00:00:00+02:00"


def test_threads_of_scripts_and_of_the_runtime_log_at_once(script):
    run = script(OPEN.format(before="") + """
import sys, threading
sys.setswitchinterval(1e-6)  # threads change places in the middle of everything
seen = []
class Seen(logging.Handler):
    def emit(self, record):
        seen.append(record.getMessage())
        if record.getMessage() == "script":
            context.register_service(object())  # the runtime tells of it
        elif record.getMessage().startswith("Service"):
            log.info("heard")
log.setLevel("INFO")
tarvik.get_logger("core").addHandler(Seen())
tarvik.get_logger("core").setLevel("DEBUG")
together = threading.Barrier(4, timeout=30)
def work():
    for i in range(100):
        together.wait()
        tarvik.get_logger(f"core.script{i}").info("script")
        service = object()
        context.register_service(service)
        context.unregister_service(service)
        assert context.scenario is None
threads = [threading.Thread(target=work) for _ in range(4)]
for thread in threads:
    thread.start()
for thread in threads:
    thread.join()
print("seen", seen.count("script"), len(seen))
""")
    assert "seen 400 1600" in run.out and len(lines(run.out, "| heard")) == 1200


def test_secrets_are_masked_wherever_they_are_logged(script):
    run = script(OPEN.format(before="") + """
secret = tarvik.Secret("hunter2")
log.warning("password %s", secret)
log.warning("user %(user)s", {"user": secret})
log.warning(secret)
tarvik.get_logger_advanced("x").warning(secret, data=[secret])
""")
    everything = run.out + run.err + "".join(path.read_text() for path in script.folder.glob("run/*.txt"))
    assert everything.count("Secret('********')") == 15 and "hunter2" not in everything


def test_without_a_log_the_standard_library_decides(script):
    run = script("""
import logging, sys
import tarvik
from tarvik.core.utils.global_context import GlobalContext
tarvik.get_logger("a").info("hidden")
tarvik.get_logger("a").warning("seen")
logging.basicConfig(stream=sys.stdout, level=logging.INFO, format="root: %(message)s")
tarvik.get_logger("a").info("through the root")
tarvik.get_simple_logger().info("simple")
tarvik.get_logger("core").warning("from a script")
GlobalContext.new().register_service("a text")
GlobalContext.clear()  # the runtime complains
logging.basicConfig(stream=sys.stdout, level=0, format="all: %(message)s", force=True)
GlobalContext.new().register_service("a service")
GlobalContext.clear()
logging.root.setLevel("INFO")
logging.root.handlers.clear()
class Broken:
    def close(self):
        raise ValueError("the reason")
GlobalContext.new().register_service(Broken())
""")
    assert run.err.startswith("seen\nCannot close <") and run.err.endswith("\nValueError: the reason\n")
    assert "root: through the root\n" in run.out and "hidden" not in run.out
    assert run.out.count("root: from a script\n") == run.out.count("root: Cannot close 'a text' - no close method\n") == 1
    assert "all: Service registered - 'a service'\n" in run.out  # on DEBUG
    assert re.search(r"^[-\d]+ [:\d]+ \|    INFO \| simple$", run.out, re.M)


PREFECT = {
    3: """
import logging
__version__ = "3.1.4"
class Handler(logging.Handler):
    def emit(self, record):
        print("flow:", record.name, record.getMessage(), flush=True)
def get_run_logger():
    logger = logging.getLogger("prefect.flow_runs")
    if not logger.handlers:
        logger.addHandler(Handler())
    return logging.LoggerAdapter(logger, {})
""",
    1: """
__version__ = "0.15.13"
context = {"flow_run_id": "run-17", "flow_name": "invoices"}
""",
}


@pytest.mark.parametrize("version", PREFECT)
def test_an_orchestrator_prints_the_log(script, version):
    package = script.folder / "prefect"
    package.mkdir()
    (package / "__init__.py").write_text(PREFECT[version])
    if version == 3:
        (package / "runtime").mkdir()
        (package / "runtime/__init__.py").write_text("class flow_run: id = 'run-17'; flow_name = 'invoices'")
    run = script(OPEN.format(before="") + """
from tarvik.core.constants.environment_constants import (
    get_prefect_major_version, prefect_flow_run_name, tarvik_run_id)
import numpy
log.info("%d found", 3)
tarvik.get_logger_advanced("robot").info("picture", image=numpy.zeros((9, 9, 3), numpy.uint8))
context.register_service(3); context.register_service(4)
tarvik.get_logger("core").warning("from below")
print("identity:", get_prefect_major_version(), prefect_flow_run_name(), tarvik_run_id())
tarvik.log_prefect_markdown_text("# Report")
""", PREFECT__RUNNING="yes")
    assert f"identity: {0 if version == 1 else 3} invoices run-17" in run.out
    assert '[TRV-MSG]{"artifact": "# Report"}[/TRV-MSG]\n' in run.err
    if version == 3:
        assert lines(run.out, "found") == ["flow: tarvik.example 3 found"] and "picture" not in run.out
        assert "flow: tarvik Tarvik version: " in run.out and "found" not in run.err
    else:
        frame = lines(run.err, "3 found")
        assert len(frame) == 1 and '"name": "tarvik.example", "msg": "3 found"' in frame[0]
        assert "found" not in run.out and "picture" not in run.err
