"""Scenarios as somebody writes them: a class with its work, and a file with its settings."""

import contextlib
import datetime
import email
import email.policy
import json
import os
import signal
import subprocess
import time
from pathlib import Path

import pytest

import tarvik
from tarvik.core.services.report_service.schemas import LogStatus, ReportStatus
from tarvik.core.utils.global_context import GlobalContext
from tarvik.core.utils.localization import gettext
from tarvik.modules.config import YAMLConfig
from tarvik.modules.email import EmailClient
from tarvik.modules.email.extractor import BaseCallbackStrategy, BaseCondition, FilenameCondition
from tarvik.modules.notifier import EmailMetricsConfig, Item, SendMessageEvent
from tarvik.modules.template.service_builder import ServiceBuilder

SETTINGS = """
robot: {screen: {type: desktop}}
report_builder: {title: Orders, message_titles: {10: Booked}}
"""

SCRIPT = """
import os, signal, sys, time
import tarvik
from tarvik.modules.config import YAMLConfig

class Orders(tarvik.BaseScenario):
    def _run(self):
        robot = self.robot("screen")
        self.logger.warning("looking", image=robot.get_current_screen())
        self.work(robot)

    @tarvik.step
    def work(self, robot):
        %s

    def _after_run(self):
        print("tidied up", flush=True)

with Orders(YAMLConfig("orders.yaml", ".")) as scenario:
    scenario.start()
"""

WAIT = "print('working', flush=True); robot.wait_for(tarvik.Text('never'), timeout=600)"


@pytest.fixture
def orders(script, display, cloud):
    """Starts a scenario that works on a display of its own and does the given."""
    cloud.answer("/v1/detect", {"ocr_boxes": []})
    (script.folder / "orders.yaml").write_text(SETTINGS)
    (script.folder / "config.yaml").write_text(json.dumps({
        "vision_server": {"hostname": cloud.url}, "streaming": {"enabled": False}, "cache": {"enabled": False},
        "credentials": {"client_id": cloud.client_id, "api_key": cloud.api_key}}))
    return lambda work: script.start(SCRIPT % work, DISPLAY=display)


def children_of(process):
    pids = subprocess.run(["pgrep", "-P", str(process.pid)], capture_output=True, text=True).stdout.split()
    return [Path("/proc") / pid for pid in pids]


def left_by(script):
    run, = (script.folder / "logs/runs").iterdir()
    stats = script.folder / "logs/stats" / run.name
    return run, json.loads((stats / "steps.json").read_text()), json.loads((stats / "metrics.json").read_text())


def test_a_scenario_needs_only_its_work_and_its_settings(script, orders, cloud):
    process = orders("""
        robot.get(tarvik.Text("any"))
        self.report_builder().successful("An order")
        time.sleep(1)
        os.chdir("/")""")
    out, err = process.communicate(timeout=120)
    assert process.returncode == 0 and "tidied up" in out, err
    run, steps, metrics = left_by(script)
    assert (steps["state"], [step["name"] for step in steps["sub_steps"]]) == (2, ["work"])
    assert metrics["end_time"] and metrics["metrics"]["api_ocr_calls"] and not (run / "errors").exists()
    sent, = cloud.requests("/v1/metrics")
    assert sent["headers"]["Tarvik-Scenario-Name"] == "Orders"
    assert (sent["body"]["notifications"]["success"], sent["body"]["api_ocr_calls"]) == (1, metrics["metrics"]["api_ocr_calls"])


@pytest.mark.parametrize("work, trouble, message, ending", [
    ("raise ValueError('no paper')", None, "Scenario failed during _run", "ValueError: no paper"),
    (WAIT, lambda process: process.send_signal(signal.SIGINT), "Scenario was interrupted during _run",
     "KeyboardInterrupt"),
    (WAIT, lambda process: process.send_signal(signal.SIGTERM), "Scenario was interrupted during _run",
     "SystemExit: Ended by SIGTERM"),
    (WAIT, lambda process: [os.kill(int(child.name), signal.SIGKILL) for child in children_of(process)],
     "Scenario failed during _run", "ChildProcess"),
])
def test_whatever_ends_it_nothing_is_left_open_and_the_reason_is_told(script, orders, work, trouble, message, ending):
    process = orders(work)
    if trouble:
        assert "working\n" in iter(process.stdout.readline, "")
        time.sleep(0.5)  # into the wait
        children = children_of(process)
        assert children
        trouble(process)
    out, err = process.communicate(timeout=120)
    assert process.returncode != 0 and "tidied up" in out
    assert err.count(message) == 1 and ending in err.partition(message)[2], err
    assert not trouble or not any(child.exists() for child in children)

    run, steps, _ = left_by(script)
    assert (steps["state"], steps["sub_steps"][0]["state"]) == (4, 4)
    folder, = (run / "errors").iterdir()
    text = (folder / "text_log.txt").read_text()
    assert "looking" in text and ending in text and (folder / "image_log.gif").read_bytes().startswith(b"GIF")


@pytest.fixture
def context(tmp_path, monkeypatch):
    monkeypatch.chdir(tmp_path)
    yield GlobalContext.new()
    GlobalContext.clear()


class Played(tarvik.BaseScenario):
    """Notes its hooks, and lets some of them fail."""

    def __init__(self, failing=(), settings=None, **options):
        config = YAMLConfig()
        config.raw_data = settings or {}
        super().__init__(config, **options)
        self.failing, self.played = failing, []

    def play(self, hook):
        self.played.append(hook)
        if hook in self.failing:
            raise self.failing[hook] if isinstance(self.failing, dict) else RuntimeError(hook)

    def _before_run(self):
        self.play("before")

    def _run(self):
        self.play("run")

    def _on_error(self, error=None):
        assert error.args == ("run",)
        super()._on_error(error)
        self.play("error")

    def _after_run(self):
        self.play("after")


@pytest.mark.parametrize("failing, played, errors", [
    ([], ["before", "run", "after"], []),
    (["before"], ["before"], ["before"]),
    (["run"], ["before", "run", "error", "after"], ["run"]),
    (["after"], ["before", "run", "after"], ["after"]),
    (["run", "after"], ["before", "run", "error", "after"], ["after", "run"]),
    (["run", "error"], ["before", "run", "error", "after"], ["error", "run"]),
    ({"run": SystemExit()}, ["before", "run", "after"], [""]),
])
def test_hooks_run_in_their_order(context, failing, played, errors):
    scenario = Played(failing)
    raised = None
    try:
        scenario.start()
    except BaseException as error:
        raised = error
    chain = []
    while raised:  # the caller gets the last failure, with the one before it as its context
        chain.append(str(raised))
        raised = raised.__context__
    assert (scenario.played, chain) == (played, errors)
    assert scenario.error_handler.main_folder.exists() == any(errors)
    if any(errors):
        folder, = scenario.error_handler.main_folder.iterdir()
        assert f"RuntimeError: {errors[-1]}" in (folder / "text_log.txt").read_text()
    scenario.close()
    assert context.scenario is None


def test_cleaning_up_hides_no_error(context, caplog):
    class Unlucky(Played):
        def _after_run(self):
            context.unregister_scenario(self)  # so that closing fails

    with pytest.raises(RuntimeError, match="^run$"), Unlucky(["run"]) as scenario:
        scenario.error_handler.main_folder.write_text("a file in the place of the folder")
        scenario.start()
    errors = [record.getMessage() for record in caplog.records if record.levelname == "ERROR"]
    assert errors == ["Scenario failed during _run", "The error folder could not be written",
                      "The scenario could not be closed"]


def test_the_steps_name_each_error_of_a_group(context):
    class Blocks(Played):
        @tarvik.step
        def _run(self):
            error = RuntimeError("no button")
            error.add_note("This was at: 8")
            raise ExceptionGroup("Blocks", [ValueError("no file"), error])

        def _on_error(self, error=None):
            pass

    scenario = Blocks()
    with pytest.raises(ExceptionGroup):
        scenario.start()
    root = scenario.steps_run_handler.root_step
    step, = root.sub_steps
    assert root.exception.message == step.exception.message == (
        "Blocks (2 sub-exceptions): no file; no button (This was at: 8)")
    scenario.close()


@pytest.mark.parametrize("failure, entry", [
    (ValueError("no paper"), "ValueError: no paper"),
    (SystemExit("Ended by SIGTERM"), "SystemExit: Ended by SIGTERM"),
    (SystemExit(0), None),
    (None, None),
])
def test_no_report_of_a_failed_run_tells_of_success(context, failure, entry):
    reports = []

    class Orders(Played):
        def report(self):
            report = self.report_builder().get_run_report(datetime.datetime.now(datetime.timezone.utc))
            entries = [(line.status, line.message) for section in report.sections for line in section.log_entries]
            reports.append((report.overall_status, entries))

        def _run(self):
            try:
                raise KeyError("of no importance")
            except KeyError:
                self.report_builder().successful("An order")
            try:
                if failure:
                    raise failure
            finally:
                self.report()

        def _after_run(self):
            self.report()

    scenario = Orders(settings={"report_builder": {"title": "Orders"}})
    with contextlib.suppress(BaseException):
        scenario.start()
    scenario.report()
    told = [(LogStatus.SUCCESS, "An order"), *([(LogStatus.ERROR, entry)] if entry else [])]
    assert reports == [(ReportStatus.WARNING if entry else ReportStatus.SUCCESS, told)] * 3
    scenario.close()


def test_one_scenario_runs_at_a_time(context):
    first, second = Played(), Played()
    first.start()
    for again in first, second:
        with pytest.raises(RuntimeError, match="Scenario is already set"):
            again.start()
    assert second.played == []
    first.close()
    with pytest.raises(RuntimeError, match="different scenario, saved=None, given=<.*Played object"):
        first.close()


def test_a_scenario_without_a_log_can_be_closed(context, caplog):
    with Played(logging_enabled=False) as scenario:
        scenario.start()
    assert context.scenario is None and "Failed to save scenario stats" in caplog.text


def test_a_scenario_must_have_its_work():
    with pytest.raises(TypeError, match="abstract class BaseScenario with abstract method _run"):
        tarvik.BaseScenario(YAMLConfig())


def test_exported_scripts_run_inside_a_scenario(context, tmp_path):
    scenario = Played()
    (tmp_path / "app.py").write_text("def main(robot, variables=None):\n    variables['seen'] = robot")
    variables = {}
    scenario._run_app_script("app.py", "the robot", variables)
    assert variables == {"seen": "the robot"}
    (tmp_path / "other.py").write_text("main = 3")
    with pytest.raises(AttributeError, match="App-script 'other.py' does not define a callable 'main' function"):
        scenario._run_app_script("other.py", None)
    with pytest.raises(FileNotFoundError, match="App-script not found: none.py"):
        scenario._run_app_script("none.py", None)


@pytest.mark.parametrize("data, message", [
    ({}, "Robot 'a' is not defined in the config"),
    ({"robot": {"a": {"version": 2}}}, "Robot's configuration must contain 'type' key in the config"),
    ({"robot": {"a": {"type": "RDP"}}}, "Unsupported robot type: RDP"),
    ({"robot": {"a": {"type": "rdp", "version": 3}}}, "robot's configuration, version=3, select 1 or 2"),
    ({"robot": {"a": {"type": "web", "colour": "red"}}}, "colour"),
    ({"robot": {"a": {"type": "rdp", "version": 2, "server": {}}}}, "server"),
])
def test_wrong_settings_of_a_robot_are_named(data, message):
    with pytest.raises((ValueError, TypeError), match=message):
        ServiceBuilder.robot("a", data)


def test_a_report_is_built_from_either_section():
    data = {"email": {"notifier": {"recipients": ["a@b.c"], "report_title": "Old", "notification_titles": {10: "Done"}}},
            "report_builder": {"title": "New", "message_titles": {"15": "x"}}, "own": object()}
    report = ServiceBuilder.report_builder(data, email_notifier_configuration=True)
    assert (report.title, report.successful("x").status_text) == ("Old", "Done")
    with pytest.raises(ValueError, match="15"):
        ServiceBuilder.report_builder(data)
    with pytest.raises(ValueError, match="title"):
        ServiceBuilder.report_builder({})
    with pytest.raises(ValueError, match="Email notifier is not defined in the config"):
        ServiceBuilder.report_builder({}, email_notifier_configuration=True)


def test_the_cloud_sends_the_report(context, cloud):
    context.tarvik_config.vision_server.hostname = cloud.url
    context.tarvik_config.credentials = {"client_id": cloud.client_id, "api_key": cloud.api_key, "token_folder": "."}
    scenario = Played(settings={"report_builder": {"title": "Orders"}}, scenario_name="shop")
    with pytest.raises(ValueError, match="Report builder is not initialized"):
        scenario.send_report_via_tarvik_service(["ann@example.com"])
    scenario.report_builder()
    with pytest.raises(ValueError, match=r"Email client is not initialized: call email_client\(\)"):
        scenario.send_report_via_email_client("ann@example.com")
    assert not scenario.send_report_via_tarvik_service(["ann@example.com"]).email_dispatched
    scenario.report_builder().successful("An order")
    cloud.answer("/v1/report/send", {"html_report": "<p>", "email_dispatched": True, "message_id": "7"})
    assert scenario.send_report_via_tarvik_service(["ann@example.com"]).message_id == "7"
    sent, = cloud.requests("/v1/report/send")
    assert (sent["body"]["scenario_name"], sent["body"]["report_title"], sent["body"]["recipients"]) == (
        "shop", "Orders", ["ann@example.com"])
    cloud.answer("/v1/report/generate", {"html_report": "<b>"})
    assert scenario.send_report_via_tarvik_service([], only_generate=True).html_report == "<b>"


def test_remote_desktops_share_a_temporary_folder(context, monkeypatch):
    monkeypatch.syspath_prepend(Path(__file__).parents[2] / "examples/windows")
    from remote_machine import remote_machine

    with remote_machine() as port:
        account = {"username": "robot", "password": "pass word", "port": port}
        new = {"type": "rdp", "version": 2, "server": {"host": "127.0.0.1", **account}, "options": ["/cert:ignore"],
               "shared_folder": {"path": "__auto_folder", "alias": "files"}, "gateway": {}}
        scenario = Played(settings={"robot": {"new": new}})
        robot = scenario.robot("new")
        assert robot.local_shared_folder().is_relative_to(scenario.tmp_folder.root_path)
        assert str(robot.remote_shared_folder()) == r"\\tsclient\files"
        robot.close()


@pytest.fixture
def mail_settings(servers, request):
    """The section "email" of a scenario whose mailbox nobody else uses."""
    user = request.node.name
    return {
        "client": {"imap": {"auth": "basic_auth", **servers.imap(user)}, "smtp": {"auth": "basic_auth", **servers.smtp()}},
        "extractor": {"source_dir": "INBOX", "processed_dir": "INBOX"},
        "notifier": {"report_title": "Old report", "recipients": ["boss@example.com"], "notification_titles": {10: "fine"}},
    }


def html_of(sent):
    return email.message_from_string(sent["mime"], policy=email.policy.default).get_body(["html"]).get_content()


@pytest.mark.filterwarnings("error::DeprecationWarning")  # of what the template itself uses
def test_a_scenario_reads_mail_and_sends_its_report(context, servers, mail_settings, request):
    class OnlyPdf(BaseCondition):
        def __call__(self, attachments, message):
            return any(".pdf" in attachment.filename for attachment in attachments)

    class Rejected(BaseCallbackStrategy):
        def __call__(self, message, logger):
            rejected.append(message.subject)

    class Invoices(Played):
        def _run(self):
            self.set_email_extractor_params([OnlyPdf(Rejected()), FilenameCondition("pdf")])
            for message, files in self.email_extractor().extract_all():
                self.report_builder().successful(f"**{message.subject}** with {files[0].name}")
            self.html = self.send_report_via_email_client("boss@example.com", [__file__])

    rejected = []
    servers.take_sent()
    servers.send_to(request.node.name, "Invoice 7", "a.pdf")
    servers.send_to(request.node.name, "Newsletter", "a.txt")
    with Invoices(settings={"email": mail_settings, "report_builder": {"title": "Invoices"}}) as scenario:
        scenario.start()
        assert scenario.email_client() is scenario.email_client()
        with pytest.raises(ValueError, match="Email extractor was already initialized"):
            scenario.set_email_extractor_params([])
    sent, = servers.take_sent()
    assert scenario.html.strip() in html_of(sent) and "<strong>Invoice 7</strong> with a.pdf.eml" in scenario.html
    assert rejected == ["Newsletter"]


@pytest.mark.filterwarnings("ignore::DeprecationWarning")
def test_the_older_notifier_sends_its_notifications(context, servers, mail_settings, capfd):
    servers.take_sent()
    metrics = EmailMetricsConfig(displayed_metrics={"email_sent", "unknown"}, translations={"email_sent": "Letters"})
    for _ in range(2):  # the first run knows nothing of others yet
        with Played(settings={"email": mail_settings}) as scenario:
            scenario.start()
            notifier = scenario.email_notifier()
            notifier.create_block("Supplier <A>").error(Item("order", "<7>")).add_sub_msg("<i>late</i>")
            notifier.successful("sent")
            notifier.send_report(email_metrics=metrics)
            assert not notifier.handle_event("anything else")
            assert notifier.handle_event(SendMessageEvent(
                scope="run", propagate=False, recipients="ann@example.com", email_subject="Other"))
    first, event, second, _ = servers.take_sent()
    page = html_of(first)
    assert "Fine</span> Sent" in page and "Order '&lt;7&gt;'" in page and "- <i>late</i>" in page
    assert "Supplier &lt;A&gt;" in page and gettext("metrics_no_data") in page
    assert "100.0 %" in html_of(second) and "<td>Letters</td><td>" in html_of(second)
    assert (first["to"], event["to"]) == (["boss@example.com"], ["ann@example.com"])
    assert capfd.readouterr().err.count("[TRV-MSG]") == 4

    with contextlib.suppress(RuntimeError), Played(["run"], settings={"email": mail_settings}) as scenario:
        try:
            scenario.start()
        finally:
            assert "RuntimeError: run" in scenario.email_notifier().report_html()


@pytest.mark.filterwarnings("ignore::DeprecationWarning")
def test_wrong_settings_of_mail_are_named(context, mail_settings):
    mail_settings["client"]["imap"]["initial_folder"] = "Archive"  # only the actions know it
    config = ServiceBuilder.email_action_config({"email": mail_settings})
    assert (config.kind, config.initial_folder) == ("basic", "Archive")
    assert ServiceBuilder.email_action_config({"email": mail_settings}, "smtp").kind == "basic"
    with pytest.raises(TypeError, match="initial_folder"):
        ServiceBuilder.email_client({"email": mail_settings}, context)
    for section, message in [
        ({}, "Email client is not defined in the config"),
        ({"client": {"other": 1}}, "Email client must have at least one protocol setup"),
        ({"client": {"smtp": {"server": "a"}}}, "SMTP setup must contain 'auth' key"),
        ({"client": {"smtp": {"auth": "pigeon"}}}, "Unsupported email auth type 'pigeon'"),
    ]:
        with pytest.raises(ValueError, match=message):
            ServiceBuilder.email_client({"email": section}, context)
    with pytest.raises(ValueError, match="SMTP configuration is not defined in the config"):
        ServiceBuilder.email_action_config({"email": {"client": {"imap": {"auth": "basic_auth"}}}}, "smtp")
    with pytest.raises(ValueError, match="Email extractor is not defined in the config"):
        ServiceBuilder.email_extractor({}, EmailClient(context))
    with pytest.raises(RuntimeError, match="Client's SMTP is not set up"):
        ServiceBuilder.email_notifier({"email": mail_settings}, EmailClient(context))
