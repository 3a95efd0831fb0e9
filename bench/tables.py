"""Tables row by row, beside the libraries that Python programs use for them."""

import csv
import datetime
import json
import os
import subprocess
import time
from pathlib import Path

import openpyxl
from tarvik.actions.documents import CSVLineReader, ExcelLineReader

BENCH = Path(__file__).resolve().parents[1] / "build/bin/bench"
SHEET_ROWS, LINES = 100_000, 1_000_000


def row(number):
    return [number, f"name {number}", 12.5, datetime.datetime(2024, 5, 1), None, True, "x", "a street", 2 * number,
            "a longer text"]


def seconds(rows):
    """The time to look at one value of each row."""
    started = time.perf_counter()
    for one in rows():
        one[1]
    return time.perf_counter() - started


def memory():
    """In megabytes."""
    return int(Path("/proc/self/statm").read_text().split()[1]) * os.sysconf("SC_PAGE_SIZE") / 2**20


def excel_times():
    """Ours, that of openpyxl, and by how much the memory grows between the first and the last row of ours."""
    book = openpyxl.Workbook(write_only=True)
    sheet = book.create_sheet()
    for number in range(SHEET_ROWS):
        sheet.append(row(number))
    book.save("rows.xlsx")

    taken = []

    def ours():
        for one in ExcelLineReader("rows.xlsx")():
            if one.index in (100, SHEET_ROWS - 1):
                taken.append(memory())
            yield one

    def theirs():
        return openpyxl.load_workbook("rows.xlsx", read_only=True, data_only=True).active.iter_rows(values_only=True)

    return seconds(ours), seconds(theirs), taken[1] - taken[0]


def csv_times():
    """Ours from Python, ours from C++, and that of the module csv."""
    with open("lines.csv", "w", newline="") as file:
        csv.writer(file).writerows(map(row, range(LINES)))

    def theirs():
        with open("lines.csv", newline="") as file:
            yield from csv.reader(file)

    answer = subprocess.run([BENCH, "--benchmark_format=json", "--benchmark_filter=^read_csv"], stdout=subprocess.PIPE,
                            stderr=subprocess.DEVNULL, env={**os.environ, "CSV_FILE": "lines.csv"}, check=True)
    compiled = json.loads(answer.stdout)["benchmarks"][0]["real_time"] / 1000
    return seconds(lambda: CSVLineReader("lines.csv")()), compiled, seconds(theirs)
