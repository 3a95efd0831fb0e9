"""Everything that bench/run measures, beside its target."""

import json
import os
import statistics
import subprocess
import sys
import tempfile
import threading
import time
from dataclasses import dataclass
from pathlib import Path

import tarvik
from tarvik import BoundBox
from tarvik.core.utils.api_client import CloudClient, CloudClientOptions, UIRecognitionRequest
from tarvik.core.utils.api_client.schemas.invoice import DocumentInvoiceV2
from tarvik.core.utils.global_context import GlobalContext
from tarvik.core.utils.metrics import ScenarioInfo
from tarvik.modules.pdf import create_pdf_robot
from tarvik.modules.reader import InvoiceReader, Language, ReaderConfig

import mail
import pdf
import tables
from x11 import Display, Pointer

ROOT = Path(__file__).resolve().parents[1]
MS_IN = {"ns": 1e-6, "us": 1e-3, "ms": 1, "s": 1000}


@dataclass
class Figure:
    name: str
    value: float  # what the target limits
    target: float
    unit: str
    measured_ms: float | None = None
    bare_call: str = ""

    def row(self):
        is_ratio = self.unit == "x"
        bare = f"{self.measured_ms / self.value:.2f} ms" if is_ratio else ""
        measured = f"{self.measured_ms:.2f} ms" if is_ratio else f"{self.value:.2f} {self.unit}"
        return (self.name, measured, self.bare_call, bare, f"{self.value:.2f}" if is_ratio else "",
                f"{'' if is_ratio else '< '}{self.target:.3g} {self.unit}", "yes" if self.value <= self.target else "NO")


def run_benchmarks(wanted):
    """The medians of build/bin/bench by name: a search object's time, or a ratio that the benchmark counted."""
    answer = subprocess.run(
        [ROOT / "build/bin/bench", "--benchmark_format=json", "--benchmark_min_time=0.1", "--benchmark_repetitions=5",
         "--benchmark_filter=" + wanted],
        stdout=subprocess.PIPE, stderr=subprocess.DEVNULL, check=True)
    return {result["run_name"].split("/manual_time")[0]: result | {"ms": result["real_time"] * MS_IN[result["time_unit"]]}
            for result in json.loads(answer.stdout)["benchmarks"] if result.get("aggregate_name") == "median"}


def figures_of_the_runtime():
    results = run_benchmarks("^find_object|^hash_screen|^find_picture/there|^desktop_frame|^still_desktop")
    searches = {name.split("/")[1]: result["ms"] for name, result in results.items() if name.endswith("first:1")}
    slowest = max(searches, key=searches.get)

    def beside(name, title, call, counter, target):
        return Figure(title, results[name][counter], target, "x", results[name]["ms"], call)

    still = next(result for name, result in results.items() if name.startswith("still_desktop"))
    return [
        Figure("text search on a new screen of 300 words",
               max(searches[name] for name in ("text", "similar_text", "absent_text", "pattern")), 2, "ms"),
        Figure(f"slowest search object there ({slowest})", searches[slowest], 10, "ms"),
        beside("find_picture/there", "search for a picture", "matchTemplate", "times_bare", 1.2),
        beside("hash_screen", "hash of a screen", "SHA1", "times_bare", 1.1),
        beside("desktop_frame/changed", "changed frame, until it is published", "xcb_shm_get_image", "bare_captures", 8),
        beside("desktop_frame/unchanged", "unchanged frame", "xcb_shm_get_image", "bare_captures", 4),
        Figure("still screen, at the default frame rate", still["percent_of_a_core"], 3, "% of a core"),
    ]


def ms_of(work):
    started = time.perf_counter()
    work()
    return 1000 * (time.perf_counter() - started)


def ms_to_move(robot, pointer, x):
    """Until the X server moves the pointer. The rest of the way takes as long as the robot's mouse speed says."""
    before = pointer.position()
    target = BoundBox(x_min=x, y_min=10, x_max=x + 10, y_max=20)
    move = threading.Thread(target=lambda: robot.move(target, wait=False))
    started = time.perf_counter()
    move.start()
    while pointer.position() == before:
        pass
    passed = time.perf_counter() - started
    move.join()
    return 1000 * passed


def figures_of_a_scenario(context):
    robot = tarvik.create_desktop_robot(global_context=context)
    pointer = Pointer()
    screens, moves = [], []
    for i in range(100):
        time.sleep(0.05)  # who asks again at once waits for the next frame
        screens.append(ms_of(robot.get_current_screen))
        time.sleep(0.05)
        moves.append(ms_to_move(robot, pointer, 10 * i))
    robot.close()
    return [Figure("current screen in Python", statistics.median(screens), 1, "ms"),
            Figure("mouse move from Python to the X server", statistics.median(moves), 2, "ms")]


def figures_of_the_local_cloud(context):
    browser = tarvik.create_web_robot(headless=True, resolution=(1920, 1300), global_context=context)
    browser.go_to_url((ROOT / "examples/pages/order.html").as_uri(), wait=1)
    form = browser.get_current_screen()[:1080]  # without the browser's own height
    browser.close()
    cloud = CloudClient(CloudClientOptions.from_tarvik_config(context.tarvik_config), ScenarioInfo().metrics)
    request = UIRecognitionRequest(image=form, call_ocr=True, call_ouir=True)
    first, *later = [ms_of(lambda: cloud.post_ui_recognition(request)) for _ in range(6)]
    return [Figure("recognition of a form, {1} x {0}".format(*form.shape), first / 1000, 2, "s"),
            Figure("the same picture again", statistics.median(later), 100, "ms")]


def figures_of_mail(context):
    ours, standard = mail.times(context)
    return [Figure(f"{mail.MAILS} mails of 20 kB from a local server", ours / standard, 0.5, "x", 1000 * ours,
                   "imaplib and email")]


def figures_of_pdf(context):
    (words, pdftotext), (pages, pdftoppm) = pdf.times(context)
    return [Figure(f"words of a PDF file of {pdf.PAGES} pages", words / pdftotext, 2, "x", 1000 * words, "pdftotext -bbox"),
            Figure("ten pages of a PDF file as pictures", pages / pdftoppm, 1.2, "x", 1000 * pages, "pdftoppm")]


def figures_of_invoices(context):
    def read(language):
        robot = create_pdf_robot(ROOT / "examples/pages/invoice.pdf", global_context=context)
        InvoiceReader(robot, ReaderConfig(document_language=language)).parse(DocumentInvoiceV2(page_size=[]))
        robot.close()

    read(Language.EN)  # opens the search cache and the like
    return [Figure("invoice of one page, without the cloud's time", ms_of(lambda: read(Language.CZ)), 300,
                   "ms")]


def figures_of_tables():
    ours, theirs, growth = tables.excel_times()
    from_python, from_cpp, standard = tables.csv_times()
    return [
        Figure(f"Excel sheet of {tables.SHEET_ROWS} rows, row by row", ours / theirs, 1 / 3, "x", 1000 * ours, "openpyxl"),
        Figure("memory that its rows take more and more of", growth, 5, "MB"),
        Figure(f"CSV file of {tables.LINES} lines, in Python", from_python / standard, 3, "x", 1000 * from_python, "csv"),
        Figure("the same file in C++", from_cpp / standard, 1, "x", 1000 * from_cpp, "csv"),
    ]


def start_editor():
    """Until its window is made, which then appears at once."""
    with tempfile.TemporaryDirectory() as folder:
        settings = Path(folder, "tarvik/editor/tarvik-config.yaml")
        settings.parent.mkdir(parents=True)
        settings.write_text("credentials: {client_id: me, api_key: mine}")
        editor = subprocess.Popen([ROOT / "build/bin/tarvik_editor", "--log-to-console"], stderr=subprocess.PIPE, text=True,
                                  env=os.environ | {"XDG_CONFIG_HOME": folder, "QT_QPA_PLATFORM": "offscreen"})
        found = any("Load time" in line for line in editor.stderr)
        editor.kill()
        editor.wait()
    assert found, "the editor does not start"


def longest_turns(wanted):
    return {name.split("_")[0]: result["longest_turn_ms"] for name, result in run_benchmarks(wanted).items()}


def figures_of_the_editor():
    sys.path.append(str(ROOT / "resources/editor/python"))
    from tarvik_editor import sandbox

    variables = {f"name_{i}": i for i in range(100)}
    passed = [ms_of(lambda: sandbox.evaluate("name_1 + len('abc')", variables)) for _ in range(1000)]
    results = run_benchmarks("_blocks$")
    ms = {name: result["ms"] for name, result in results.items()}
    line = results["run_blocks"]["us_of_line"]
    turns, turns_of_cards = longest_turns("_large_scenario$"), longest_turns("_cards$")
    return [
        Figure("expression seen before, in the editor", 1000 * statistics.median(passed), 50, "us"),
        Figure("start of the editor", statistics.median(ms_of(start_editor) for _ in range(5)), 1000, "ms"),
        Figure("scenario of 10,000 blocks, loaded", ms["load_blocks"], 1000, "ms"),
        Figure("the same, saved", ms["save_blocks"], 500, "ms"),
        Figure("the same, exported as a script", ms["export_blocks"], 2000, "ms"),
        Figure(f"one block in a run, beyond the {line:.0f} us of its line in a script",
               ms["run_blocks"] / 10 - line, 100, "us"),
        *(Figure(f"longest time that its window does not answer, to {what} it", turns[what], 16, "ms")
          for what in ("scroll", "search", "run")),
        Figure("scenario of 500 blocks, shown in words", turns_of_cards["show"], 250, "ms"),
        *(Figure(f"longest time that its window does not answer, to {what} it", turns_of_cards[what], 16, "ms")
          for what in ("scroll", "edit")),
    ]


def figures_of_the_command_line():
    passed = [ms_of(lambda: subprocess.run([ROOT / "build/bin/tarvik", "--help"], stdout=subprocess.DEVNULL))
              for _ in range(20)]
    return [Figure("help of the command line", statistics.median(passed), 20, "ms")]


def print_table(rows):
    widths = [max(map(len, column)) for column in zip(*rows)]
    for row in rows:
        print("  ".join(cell.ljust(width) for cell, width in zip(row, widths)).rstrip())


def main():
    figures = figures_of_the_runtime()
    context = GlobalContext.new()
    with Display("1920x1080x24"):
        figures += figures_of_a_scenario(context)
    figures += figures_of_the_local_cloud(context)
    figures += figures_of_mail(context)
    figures += figures_of_pdf(context)
    figures += figures_of_invoices(context)
    figures += figures_of_tables()
    figures += figures_of_the_editor()
    figures += figures_of_the_command_line()
    context.close()

    print()
    print_table([("figure", "measured", "bare call", "takes", "ratio", "target", "holds")] +
                [figure.row() for figure in figures])
    load = os.getloadavg()[0] / os.cpu_count()
    if load > 0.5:
        print(f"\nThis machine was busy ({load:.0%} of its processors): times are longer than they should be.")
    return all(figure.value <= figure.target for figure in figures)


with tempfile.TemporaryDirectory() as work:
    os.chdir(work)
    sys.exit(0 if main() else 1)
