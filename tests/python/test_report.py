import datetime
from concurrent.futures import ThreadPoolExecutor

import pytest

import tarvik
from tarvik.core.services.report_service import generate_html_report
from tarvik.core.services.report_service.schemas import (
    LogEntry, LogStatus, PerformanceSubMetric, ReportSection, ReportStatus, RunReport,
)
from tarvik.core.utils.localization import gettext
from tarvik.core.utils.metrics import ScenarioInfo, ScenarioRun, ScenarioRunStats

NOW = datetime.datetime(2026, 12, 31, 22, tzinfo=datetime.timezone.utc)


def test_a_scenario_collects_its_report():
    report = tarvik.ReportBuilder("Orders", "run-1", NOW, {LogStatus.SUCCESS: "Booked"})
    with report.create_section("Invoices") as section:
        section.successful("**42** booked").add_sub_message(["a", "b"]).add_sub_message("c")
    report.error("No paper")
    finished = report.get_run_report(NOW + datetime.timedelta(minutes=5))
    assert [section.title for section in finished.sections][1] == "Invoices"
    assert finished.sections[1].log_entries[0].sub_messages == ["a", "b", "c"]
    assert finished.overall_status == ReportStatus.WARNING
    assert "<strong>42</strong>" in report.generate_html_report(NOW)


def test_a_report_shows_the_chosen_metrics():
    info = ScenarioInfo(script_name="orders")
    info.metrics.email_sent += 2
    statistics = ScenarioRunStats(name="orders", runs=[ScenarioRun(scenario_info=info)], date_to=NOW)
    report = tarvik.ReportBuilder("Orders", "run-1", NOW, metrics_to_display=["email_sent"])
    performance = report.get_run_report(NOW, statistics).performance_metrics
    assert performance.metrics_period == "12/2026"
    assert performance.sub_metrics == [PerformanceSubMetric(name=gettext("metrics.email_sent"), value=2)]


def test_several_threads_may_add_to_a_report():
    report = tarvik.ReportBuilder("Orders", "run-1", NOW)
    with ThreadPoolExecutor(6) as threads:
        list(threads.map(report.successful, ["booked"] * 20_000))
    assert report.metrics.success == 20_000


def test_a_report_is_built_by_hand():
    report = RunReport(
        scenario_name="x", scenario_run_id="", start_time=NOW, end_time=NOW,
        sections=[ReportSection(title="s", log_entries=[LogEntry(status=LogStatus.INFO, message="hello")])])
    assert "hello" in generate_html_report(report)
    with pytest.raises(ValueError, match="start_time"):
        RunReport(scenario_name="x", scenario_run_id="", start_time=NOW.replace(tzinfo=None), end_time=NOW)
