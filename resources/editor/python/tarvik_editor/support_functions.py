"""The functions that scripts carry with them; the editor calls the same ones while a scenario runs.

Write each as if it stood in a script: what it uses is imported here at the head, or defined here too. Which of the
imports and definitions a script needs is read from the names in it. Nobody imports this file, see support.py.
"""
import ast
import contextlib
import datetime
import json
import linecache
import logging
import operator
import pathlib
import re
import shlex
import shutil
import sys
import typing
import uuid
from collections.abc import Iterable, Sequence
from dataclasses import asdict
from decimal import ROUND_HALF_UP, Decimal, localcontext
from enum import Enum, StrEnum, auto
from types import GeneratorType, ModuleType, TracebackType
from urllib.parse import urlparse

import numpy as np
import pandas as pd
import pydantic
import pyodbc
import requests
import tarvik
from babel import Locale
from babel.dates import format_date, format_datetime, format_timedelta
from babel.numbers import format_decimal, get_decimal_symbol
from dateutil.relativedelta import relativedelta
from tarvik.actions.documents.pdf import PDFConvertToImage, PDFExtractTextBoxes
from tarvik.actions.documents.reader import ProcessInvoice
from tarvik.actions.documents.text.process import ProcessText
from tarvik.core.constants.environment_constants import tarvik_run_id
from tarvik.core.robots import DynamicRobot
from tarvik.core.services.device.keyboard import BaseKey
from tarvik.core.services.report_service.schemas import LogEntry, LogStatus, ReportSection, RunReport
from tarvik.core.services.report_service.utils import generate_html_report
from tarvik.core.utils.api_client.schemas.process_text import ProcessTextResponse
from tarvik.core.utils.api_client.schemas.report import ReportRequest, ReportResponse
from tarvik.core.utils.bound_box import merge_bboxes
from tarvik.core.utils.exceptions import HTTPResponseError
from tarvik.core.utils.localization import in_language
from tarvik.core.utils.search_objects import SearchObject
from tarvik.modules.email import EmailClient
from tarvik.modules.email.extractor import EmailExtractor
from tarvik.modules.pdf import create_pdf_robot
from tarvik.modules.reader import InvoiceReader, OrderNumberFormats, ReaderConfig
from tzlocal import get_localzone

# Steps of a run


class Skip(Exception):
    """Leaves a step that shall not run."""


class RunStatus(StrEnum):
    SUCCESS = auto()
    FAILURE = auto()
    ALWAYS = auto()
    NEVER = auto()


class RunContext:
    """Decides which steps run, and keeps the failures of those that did."""

    def __init__(self, *, is_production_run: bool):
        self.context = []
        self.status = RunStatus.SUCCESS  # a failure skips all steps but those that run despite it
        self.exceptions = []
        self.exceptions_handled = 0  # by steps that run on failure
        self.exceptions_left_behind = 0  # by a loop that goes on as if they had never been
        self.is_production_run = is_production_run

    def run_on_success(self, *, is_production_run: bool | None = None, suppress: bool = False):
        runs = is_production_run is None or is_production_run == self.is_production_run
        return self._step(RunStatus.SUCCESS if runs else RunStatus.NEVER, suppress)

    def run_on_failure(self, *, suppress: bool = False):
        return self._step(RunStatus.FAILURE, suppress)

    def run_always(self, *, suppress: bool = False):
        return self._step(RunStatus.ALWAYS, suppress)

    def run_never(self, *, suppress: bool = False):
        return self._step(RunStatus.NEVER, suppress)

    def _step(self, status, suppress):
        self.context.append((status, suppress, self.status, len(self.exceptions), self.exceptions_left_behind))
        return self

    def __enter__(self):
        pass

    def __exit__(self, kind: type[BaseException] | None, error: BaseException | None, trace: TracebackType | None):
        step, suppress, status_before, exceptions_before, self.exceptions_left_behind = self.context.pop()
        is_stopped = isinstance(error and error.__context__, KeyboardInterrupt) or getattr(error, "is_by_signal", False)
        if isinstance(error, SystemExit) and not is_stopped:  # but by a piece of the user's code
            ending, error = error, RuntimeError("The code ended itself with SystemExit. Let it return instead.")
            error.__cause__ = ending
        if isinstance(error, Exception) and not isinstance(error, Skip):
            self.tell(error, self.items_at_work(trace), logging.WARNING if suppress else logging.ERROR)
            if not suppress:
                self.exceptions.append(error)
        has_failed = len(self.exceptions) > exceptions_before
        self.status = RunStatus.FAILURE if has_failed else status_before
        if step == RunStatus.FAILURE and not has_failed and not isinstance(error, Skip):
            self.exceptions_handled = len(self.exceptions)
        return error is None or isinstance(error, Exception)

    def should_run(self) -> bool:
        status = self.context[-1][0]
        if status == RunStatus.FAILURE:
            return self.has_failed()
        return status == RunStatus.ALWAYS or status == self.status

    def check_should_run(self):
        if not self.should_run():
            raise Skip
        if self.context[-1][0] != RunStatus.SUCCESS:
            self.status = RunStatus.SUCCESS  # for the steps inside; it comes back at the end of this one

    def has_failed(self) -> bool:
        return len(self.exceptions) > self.exceptions_left_behind

    def nothing_failed(self) -> bool:
        """Whether a loop may ask its condition again: what would end it may be among the steps that were skipped."""
        return self.status == RunStatus.SUCCESS

    def passes(self, items: Iterable, *, despite_failures: bool = False) -> typing.Iterator:
        """Gives a loop its items. It ends where a step fails, unless one on failure handles that: then it starts afresh.
        With `despite_failures`, steps remain that run in any case."""
        had_failed = self.has_failed()
        for item in items:
            yield item
            if self.status == RunStatus.SUCCESS:
                continue
            if self.exceptions_handled == len(self.exceptions):
                self.status = RunStatus.SUCCESS
                if not had_failed:
                    self.exceptions_left_behind = len(self.exceptions)
            elif not despite_failures:
                return

    def tell(self, error: Exception, items: list[str], level: int):
        """Who reads of a failure must find what it was about, also where it was handled."""
        notes = [f"This was at: {item}" for item in items]
        for note in notes:
            error.add_note(note)
        what = ": ".join([*items[:1], str(error) or type(error).__name__])
        logging.getLogger("tarvik").log(level, "%s", "\n".join([what, *notes[1:]]))

    def items_at_work(self, trace: TracebackType) -> list[str]:
        """What the loops around the failed line are at, the innermost first."""
        frame = trace.tb_frame
        lines = linecache.getlines(frame.f_code.co_filename, frame.f_globals)
        items = []
        with contextlib.suppress(Exception):  # the file may have changed, and the user's code may have deleted an item
            for loop in ast.walk(ast.parse("".join(lines))):
                if isinstance(loop, ast.For) and loop.body[0].lineno <= trace.tb_lineno <= loop.end_lineno:
                    item = eval(ast.unparse(loop.target), frame.f_globals, frame.f_locals)
                    items.insert(0, self.name_of(item))
        return items

    @staticmethod
    def name_of(item: typing.Any) -> str:
        """A mail by its subject and sender, all else by how its text begins."""
        if isinstance(item, tarvik.Secret):
            return "********"
        text = f"{item.subject}, {item.sender}" if hasattr(item, "subject") and hasattr(item, "sender") else str(item)
        text = " ".join(text.split())
        return text if len(text) <= 100 else text[:100] + "..."

    def raise_exceptions(self):
        if self.exceptions:
            raise ExceptionGroup("Scenario errors", self.exceptions)


def generate_default_variables() -> dict[str, typing.Any]:
    """What every run starts with."""
    now = datetime.datetime.now(get_localzone())
    return {
        "CONSTANTS": {
            "FULL_DATE": now.date(),
            "YEAR": now.strftime("%Y"),
            "MONTH": now.strftime("%m"),
            "DAY": now.strftime("%d"),
            "DAY_OF_WEEK": int(now.strftime("%w")),
            "DAY_OF_WEEK_NAME": now.strftime("%A"),
            "START_TIME": now,
            "IS_WORK_DAY": now.isoweekday() <= 5,
            "QUARTER": (now.month - 1) // 3 + 1,
            "WEEK_NUMBER": now.isocalendar().week,
        },
        "TARVIK_NOTIFICATIONS": [],
        "TARVIK_REPORT_START_TIME": now,
    }


LOCALE_NAME = None  # a script says here, for all of it, how numbers and dates are written
LOCALE_FORMATS = None


# What blocks do with a robot


@contextlib.contextmanager
def key_down_context(robot: DynamicRobot, keys: BaseKey) -> typing.Iterator[None]:
    """Holds keys down, in their order, and lets them go in the reverse one, whatever happens."""
    chain = list(keys)
    try:
        for key in chain:
            robot.key_hold_down(key)
        yield
    finally:
        for key in reversed(chain):
            robot.key_release(key)


ResultType = typing.TypeVar("ResultType")


def process_get_result(result: typing.Any, modifier: typing.Callable[[typing.Any], ResultType],
                       locale_name: str | None = LOCALE_NAME) -> ResultType | list[ResultType]:
    """What `modifier` makes of the box that was found, of None, or of each of several boxes."""
    if isinstance(result, list):
        return [process_get_result(box, modifier, locale_name) for box in tarvik.convert_get_result_to_list(result)]
    value = modifier(result)
    decimal = get_decimal_symbol(locale_name) if locale_name else "."
    if isinstance(value, dict):
        return {name: WrittenText(text, decimal) if isinstance(text, str) else text for name, text in value.items()}
    return WrittenText(value, decimal) if isinstance(value, str) else value


def convert_match_to_dict(match: re.Match | None) -> dict[int | str, str | None]:
    """The whole text under 0, the groups under their numbers and names."""
    if match is None:
        raise ValueError("Regex match not found. Have you set search object find method to regex?")
    return {0: match.group(0), **dict(enumerate(match.groups(), 1)), **match.groupdict()}


# Values as people write them


def format_number(number: int | float | Decimal, locale_name: str, locale_formats: dict) -> str:
    """The number, with all places of an exact decimal unless a format says how many there are."""
    options = dict(locale_formats.get("decimal", {"group_separator": False}))
    if isinstance(number, int):
        number = int(number)  # True is 1
        if options.get("format") == "#,##0.00":  # that rounds, and there is nothing to round
            options["format"] = None
    elif isinstance(number, Decimal) and number.is_finite() and not options.get("format"):
        places = "0" * max(0, -number.as_tuple().exponent)
        usual = Locale.parse(locale_name).decimal_formats[None].pattern
        options["format"] = re.sub(r"\.#*", f".{places}" if places else "", usual)
    with localcontext(rounding=ROUND_HALF_UP):
        return format_decimal(number, locale=locale_name, **options)


class WrittenText(str):
    """A text from a file or a screen. `float` and `int` read a number in it as people write it: "-1.234,56 €"."""

    def __new__(cls, text: str, decimal: str = ","):
        written = super().__new__(cls, text)
        written.decimal = decimal
        return written

    def _as_python_writes_it(self):
        money = r"[$£¥\u20a0-\u20cf]|Kč|zł|\b(?:CHF|CZK|EUR|GBP|JPY|PLN|USD)\b"
        text = re.sub(money, "", self, count=1).strip().replace("\u2212", "-")
        # 1.234 is what the decimal sign says; 12.50 can only be one thing.
        for decimal, group in [(self.decimal, "." if self.decimal == "," else ","), (",", "."), (".", ",")]:
            whole = rf"[1-9]\d{{0,2}}(?P<group>[{group}'’\s])\d{{3}}(?:(?P=group)\d{{3}})*|\d+"
            if found := re.fullmatch(rf"([+-]?)\s*({whole})(?:{re.escape(decimal)}(\d+))?", text):
                sign, digits, places = found[1], re.sub(r"\D", "", found[2]), found[4]
                return f"{sign}{digits}.{places}" if places else sign + digits
        return str(self)

    def __float__(self):
        return float(self._as_python_writes_it())

    def __int__(self):
        return int(re.sub(r"\.0+$", "", self._as_python_writes_it()))


def format_to_locale(variable: typing.Any, locale_name: str | None = LOCALE_NAME,
                     locale_formats: dict | None = LOCALE_FORMATS, tz: datetime.tzinfo | None = None) -> typing.Any:
    """Makes a text of a number, a date or a duration. Texts and secrets stay as they are."""
    kind = type(variable).__name__
    if isinstance(variable, (str, tarvik.Secret)) or "Secret" in kind:
        return variable
    formats = locale_formats or {}
    if isinstance(variable, (int, float, Decimal)):
        return format_number(variable, locale_name, formats) if locale_name else str(variable)
    if not isinstance(variable, (datetime.date, datetime.timedelta)):
        raise RuntimeError(f"Cannot automatically convert type '{kind}' to text.")
    if not locale_name:
        raise RuntimeError(f"Locale required to automatically convert type '{kind}' to string.")
    if isinstance(variable, datetime.datetime):
        zone = tz or get_localzone()
        # Without a zone it would count as a time of UTC.
        time = variable.astimezone(zone) if variable.tzinfo else variable.replace(tzinfo=zone)
        return format_datetime(time, locale=locale_name, **formats.get("datetime", {}))
    if isinstance(variable, datetime.date):
        return format_date(variable, locale=locale_name, **formats.get("date", {}))
    return format_timedelta(variable, locale=locale_name, **formats.get("timedelta", {}))


def sentence(*parts: typing.Any) -> typing.Any:
    """A text with values in it. With a secret in it, all of it is one."""
    def is_gap(part: typing.Any) -> bool:
        return part is None or callable(part)  # such as `max`, where no variable has that name

    if any(map(is_gap, parts)):
        known = ("..." if is_gap(part) else "********" if isinstance(part, tarvik.Secret) else str(part) for part in parts)
        raise ValueError(f"A value for this text is missing: {''.join(known)}")
    text = "".join(map(str, parts))
    return tarvik.Secret(text) if any(isinstance(part, tarvik.Secret) for part in parts) else text


def as_text(value: typing.Any, locale_name: str | None = LOCALE_NAME, locale_formats: dict | None = LOCALE_FORMATS) -> str:
    """For people: numbers and dates as their country writes them. "None" would tell them nothing."""
    if value is None:
        raise ValueError("There is no value to write.")
    is_written_so = isinstance(value, (int, float, Decimal, datetime.date, datetime.timedelta))
    return str(format_to_locale(value, locale_name, locale_formats) if is_written_so and locale_name else value)


def text_of(evaluate: typing.Callable[[], typing.Any], typed: str) -> str:
    """The value of what was typed, if it is an expression, else the text itself."""
    try:
        return str(evaluate())
    except Exception:
        return typed


def convert_to_url(text: str, default_scheme: str = "https") -> str:
    """Completes an address that was written without its scheme."""
    address = urlparse(text)
    is_host_with_port = re.match(r"\d+(/|$)", address.path)
    if address.scheme and not is_host_with_port:
        return text
    return f"{default_scheme}://{text.removeprefix('//')}"


# Dates


def datetime_format(dt: datetime.date, format_str: str) -> str:
    return dt.strftime(format_str)


def datetime_parse(text: str, format_str: str, tz: datetime.tzinfo | None = None) -> datetime.datetime:
    """The time that the text says; in the given zone, or the local one, unless it names its own."""
    dt = datetime.datetime.strptime(text, format_str)
    return dt if dt.tzinfo else dt.replace(tzinfo=tz or get_localzone())


def datetime_add(dt: datetime.date, days: int = 0, hours: int = 0, minutes: int = 0, seconds: int = 0,
                 microseconds: int = 0, months: int = 0, years: int = 0) -> datetime.date:
    """Months and years keep the day, or take the last one of a shorter month."""
    return dt + relativedelta(days=days, hours=hours, minutes=minutes, seconds=seconds, microseconds=microseconds,
                              months=months, years=years)


def datetime_set(dt: datetime.date, day: int | None = None, hour: int | None = None, minute: int | None = None,
                 second: int | None = None, microsecond: int | None = None, month: int | None = None,
                 year: int | None = None) -> datetime.date:
    """The same time with other parts. A date has no hours, minutes and seconds to set."""
    parts = {"day": day, "month": month, "year": year}
    if isinstance(dt, datetime.datetime):
        parts |= {"hour": hour, "minute": minute, "second": second, "microsecond": microsecond}
    return dt.replace(**{name: value for name, value in parts.items() if value is not None})


# Tables and databases


def csv_delimiter(file_path: pathlib.Path | str, encoding: str | None = None) -> str:
    """The sign between the names in the first line. Others would take a letter of the only name for one."""
    with open(file_path, encoding=encoding) as file:
        names = re.sub('"[^"]*"', "", next((line for line in file if line.strip()), ""))
    return max(",;\t|", key=names.count)


def csv_read(file_path: pathlib.Path | str, **options: typing.Any) -> pd.DataFrame:
    """The data frame of a CSV file, also of one whose rows end with a sign that the header lacks."""
    table = pd.read_csv(file_path, **options)
    if table.empty or isinstance(table.index, pd.RangeIndex) or options.keys() & {"index_col", "names", "header"}:
        return table  # as it should be, or as it was asked for
    unnamed = [f"unnamed {number}" for number in range(table.index.nlevels)]
    wider = pd.read_csv(file_path, names=[*table.columns, *unnamed], header=0, **options)
    return table if wider[unnamed].notna().any(axis=None) else wider.drop(columns=unnamed)


def csv_get_table(file_path: pathlib.Path | str, csv_result: str = "list_of_dict", **options: typing.Any) -> typing.Any:
    """The rows of a CSV file, as texts by the names of their columns, or as a data frame."""
    if not pathlib.Path(file_path).is_file():
        raise FileNotFoundError(f"File not found: {file_path}")
    if csv_result not in ("list_of_dict", "pandas_dataframe"):
        raise ValueError(f"Unknown result type: {csv_result}")
    with open(file_path, "rb") as file:
        if file.read(4) in (b"PK\x03\x04", b"\xd0\xcf\x11\xe0"):
            raise ValueError(f"This is a workbook, no CSV file: {file_path}. Save it as CSV in your spreadsheet program.")
    decimal = options.get("decimal", ".")
    if csv_result == "list_of_dict":  # "007" is no number, and "NA" may be Namibia
        options = {"dtype": str, "keep_default_na": False, "na_values": [""], **options, "decimal": "."}
    try:
        if options.get("sep", ",") is None:
            options["sep"] = csv_delimiter(file_path, options.get("encoding"))
        table = csv_read(file_path, **options)
    except UnicodeDecodeError as error:
        raise ValueError(f"This file has another encoding than {error.encoding}: {file_path}. Choose the one in which "
                         "it was saved, such as cp1252.") from error
    if csv_result == "pandas_dataframe":
        return table
    if not table.empty and not isinstance(table.index, pd.RangeIndex) and "index_col" not in options:
        raise ValueError(f"The rows of this file have more cells than its first line has names: {file_path}. Name every "
                         "column there, and put cells that hold the sign between columns into quotes.")
    return [{column: str(cell) if decimal == "." else WrittenText(cell, decimal) for column, cell in row.items()}
            for row in table.fillna("").to_dict("records")]


def convert_var_to_conn_var(value: typing.Any) -> typing.Any:
    """The value as a connection string has it; what would end it or begin another stands in braces."""
    if isinstance(value, bool):
        return "yes" if value else "no"
    text = str(value)
    return "{" + text.replace("}", "}}") + "}" if re.search(r"[;{}]|^\s|\s$", text) else value


def pyodbc_get_conn_string(driver: str, username: str, password: typing.Any, server: str, port: int, database: str,
                           encrypt: bool | None = True, trust_server_certificate: bool | None = True,
                           trusted_connection: bool | None = True, additional_params: dict[str, str] | None = None) -> str:
    flags = {"Encrypt": encrypt, "TrustServerCertificate": trust_server_certificate,
             "Trusted_Connection": trusted_connection}
    pairs = {"Server": server, "Port": port, "Database": database, "UID": username, "PWD": password,
             **{name: flag for name, flag in flags.items() if flag is not None}, **(additional_params or {})}
    return f"Driver={{{driver.replace('}', '}}')}}};" + "".join(
        f"{name}={convert_var_to_conn_var(value)};" for name, value in pairs.items())


def pyodbc_connect_execute_query(connection_string: str, query: str) -> list[dict[str, typing.Any]] | int:
    """The rows that the query gives, or else the number of those that it changed."""
    with contextlib.closing(pyodbc.connect(connection_string)) as connection:
        cursor = connection.execute(query)
        if cursor.description:
            columns = [column[0] for column in cursor.description]
            result = [dict(zip(columns, row)) for row in cursor.fetchall()]
        else:
            result = cursor.rowcount
        connection.commit()
        return result


# Messages


def send_slack_message(slack_token: typing.Any, channel_id: str, message_text: str) -> None:
    response = requests.post("https://slack.com/api/chat.postMessage", timeout=30,
                             headers={"Authorization": f"Bearer {slack_token}"},
                             json={"channel": channel_id, "text": message_text})
    with contextlib.suppress(ValueError):
        if response.status_code == 200 and response.json().get("ok"):
            return
    raise ValueError(f"Failed to send message. Status code: {response.status_code}, Response: {response.text}")


def send_message_to_teams(webhook_url: typing.Any, message_text: str) -> None:
    try:
        response = requests.post(str(webhook_url), timeout=30, json={"text": message_text})
    except requests.RequestException as error:  # its text shows the address, and who knows that may send messages
        raise ConnectionError(f"The message did not reach Teams ({type(error).__name__}). Check the webhook URL and the "
                              "network.") from None
    if response.status_code != 200:
        raise ValueError(f"Failed to send message. Status code: {response.status_code}, Response: {response.text}")


# The report of a run


class NotificationType(StrEnum):
    INACTIVE = auto()
    INFO = auto()
    SUCCESS = auto()
    WARNING = auto()
    ERROR = auto()


class Notification(pydantic.BaseModel):
    """A message for the report."""
    message: str
    msg_type: NotificationType | str
    block_id: str = ""  # messages with the same one stand in one section
    section_title: str = ""  # of the first message counts
    title: str = ""  # in place of the type's name


def with_failures(events: Sequence[Notification | tuple[str, str]],
                  failures: Iterable[Exception | str]) -> list[Notification | tuple[str, str]]:
    """What a run tells of itself, whether or not the scenario does."""
    def text_of_failure(failure):
        notes = "".join(f" ({note})" for note in getattr(failure, "__notes__", ()))
        return (str(failure) or type(failure).__name__) + notes

    return [*events, *(Notification(message=text_of_failure(failure), msg_type=NotificationType.ERROR)
                       for failure in failures)]


_DEFAULT_REPORT_SECTION_TITLE = "Report"


def _ensure_aware(dt: datetime.datetime | None) -> datetime.datetime | None:
    if not isinstance(dt, datetime.datetime):  # the variable may have got another value
        return None
    return dt if dt.tzinfo else dt.replace(tzinfo=get_localzone())


def _to_log_status(editor_type: str) -> LogStatus:
    return getattr(LogStatus, editor_type.upper(), LogStatus.INFO)


def build_report_sections(events: Sequence[Notification | tuple[str, str]] | None) -> list[ReportSection]:
    sections = {}
    for event in events or ():
        if not isinstance(event, Notification):
            event = Notification(message=event[0], msg_type=event[1])
        title = event.section_title or event.block_id if event.block_id else _DEFAULT_REPORT_SECTION_TITLE
        section = sections.setdefault(event.block_id, (title, []))
        section[1].append(LogEntry(status=_to_log_status(str(event.msg_type)), status_text=event.title or None,
                                   message=event.message))
    return [ReportSection(title=title, log_entries=entries) for title, entries in sections.values()]


def _report_fields(report_title: str, events: Sequence[Notification] | None, start_time: datetime.datetime | None,
                   end_time: datetime.datetime | None, scenario_run_id: str | None) -> dict[str, typing.Any]:
    now = datetime.datetime.now(get_localzone())
    return {"scenario_name": report_title or "Tarvik Editor Report",
            "scenario_run_id": scenario_run_id or tarvik_run_id(),
            "start_time": _ensure_aware(start_time) or now, "end_time": _ensure_aware(end_time) or now,
            "sections": build_report_sections(events)}


def build_run_report(report_title: str, events: Sequence[Notification] | None = None,
                     start_time: datetime.datetime | None = None, end_time: datetime.datetime | None = None,
                     scenario_run_id: str | None = None) -> RunReport:
    return RunReport(**_report_fields(report_title, events, start_time, end_time, scenario_run_id))


def build_report_request(report_title: str, events: Sequence[Notification] | None = None,
                         recipients: list[str] | None = None, start_time: datetime.datetime | None = None,
                         end_time: datetime.datetime | None = None, scenario_run_id: str | None = None,
                         language: str | None = None) -> ReportRequest:
    with in_language(language or ""):
        fields = _report_fields(report_title, events, start_time, end_time, scenario_run_id)
    if language:
        fields["language"] = language
    return ReportRequest(report_title=fields["scenario_name"], recipients=recipients or [], **fields)


_NOT_OFFERED = (404, 501)  # what a server answers that has no such service, as the one on this machine


def send_report_via_api(cloud_client: typing.Any, request: ReportRequest) -> ReportResponse:
    """The cloud writes the report and mails it."""
    try:
        return cloud_client.post_report(request, send=True)
    except HTTPResponseError as error:
        if error.status_code not in _NOT_OFFERED:
            raise
        raise ValueError("The recognition server sends no reports. Send this one through an e-mail account.") from error


def generate_report_via_api(cloud_client: typing.Any, request: ReportRequest) -> ReportResponse:
    """The cloud only writes the report. Where the server writes none, it is written here."""
    try:
        return cloud_client.post_report(request, send=False)
    except HTTPResponseError as error:
        if error.status_code not in _NOT_OFFERED:
            raise
    report = RunReport(scenario_name=request.report_title, scenario_run_id=request.scenario_run_id,
                       start_time=request.start_time, end_time=request.end_time, sections=request.sections)
    with in_language(request.language):
        return ReportResponse(html_report=generate_html_report(report))


def render_report_html(report_title: str, events: Sequence[Notification] | None = None,
                       start_time: datetime.datetime | None = None, end_time: datetime.datetime | None = None) -> str:
    return generate_html_report(build_run_report(report_title, events, start_time, end_time))


def render_report_plain_text(report_title: str, events: Sequence[Notification] | None = None) -> str:
    title = report_title or _DEFAULT_REPORT_SECTION_TITLE
    lines = [title, "=" * len(title)]
    for section in build_report_sections(events):
        lines += ["", section.title, "-" * len(section.title)]
        labels = [entry.status_text or entry.status.name.capitalize() for entry in section.log_entries]
        width = max(map(len, labels))
        for label, entry in zip(labels, section.log_entries):
            first, *more = entry.message.splitlines() or [""]
            lines += [f"  {label:{width}}  {first}", *(" " * (width + 4) + line for line in more)]
    return "\n".join(lines).strip()


def dump_report_html_to_log_folder(html: str, log_folder: pathlib.Path | str, plain_text: str | None = None,
                                   run_id: str | None = None) -> pathlib.Path:
    """The file of the report; its plain text stands beside it."""
    folder = pathlib.Path(log_folder) / "reports"
    folder.mkdir(parents=True, exist_ok=True)
    now = datetime.datetime.now(get_localzone())
    file = folder / f"report-{now:%Y%m%d-%H%M%S}{f'-{run_id}' if run_id else ''}.html"
    file.write_text(html, "utf-8")
    if plain_text is not None:
        file.with_suffix(".txt").write_text(plain_text, "utf-8")
    return file


# Mail


def normalize_recipients(recipients: str | Iterable[str]) -> list[str]:
    """The addresses in a text, between semicolons or commas, or in a list."""
    pieces = re.split("[;,]", recipients) if isinstance(recipients, str) else recipients
    addresses = [piece.strip() for piece in pieces if piece.strip()]
    invalid = [address for address in addresses
               if not re.fullmatch(r"[^\s@<>()\"]+@[\w-]+(\.[\w-]+)+", address)]
    if invalid:
        raise ValueError(f"Invalid email addresses: {', '.join(invalid)}")
    return addresses


def send_email(email_client: EmailClient, recipients: list[str], subject: str | None, body: typing.Any) -> None:
    email_client.send_mail(recipients, subject or "", str(body))


def extract_emails(email_client: EmailClient, folder: str, temporary_dir: pathlib.Path, limit: int = 10,
                   seen_status: bool | None = None) -> list[dict[str, typing.Any]]:
    """The newest messages of a folder; their attachments are kept in the temporary one."""
    extractor = EmailExtractor(email_client, folder, folder, None, None, limit, limit * 4)
    emails = []
    for message, files in extractor.extract_all(auto_move=False, is_seen=seen_status):
        attachments = []
        if files:
            kept = pathlib.Path(temporary_dir) / f"email-{uuid.uuid4()}"
            kept.mkdir(parents=True)
            attachments = [{"name": file.name, "path": str(shutil.copy(file, kept / file.name))}
                           for file in map(pathlib.Path, files)]
        emails.append({
            "seen": message.seen, "subject": message.subject, "from": message.sender.address,
            "to": [person.address for person in message.recipients], "cc": [person.address for person in message.cc],
            "bcc": [person.address for person in message.bcc], "date": message.datetime, "body": message.body,
            "html": message.html, "attachments": attachments, "uuid": message.uuid, "email_ref": message})
    return emails


def move_email(email_client: EmailClient, email_ref: typing.Any, source_folder: str, destination_folder: str) -> None:
    email_client.move_mail(email_ref, destination_folder, source_folder)


def delete_email(email_client: EmailClient, email_ref: typing.Any, source_folder: str) -> None:
    email_client.mail_delete(email_ref, source_folder)


# Documents


def pdf_process_invoice(input_file_path: pathlib.Path | str, robot: DynamicRobot) -> dict[str, typing.Any]:
    """What the cloud reads on an invoice."""
    if not pathlib.Path(input_file_path).is_file():
        raise FileNotFoundError(f"Input file not found: {input_file_path}")
    result = ProcessInvoice(input_file_path)(robot=robot)
    return result.invoice_data.dump_to_values() if result.invoice_data else {}


def format_invoice_data_to_dict(data: typing.Any) -> typing.Any:
    """Leaves the values of an invoice, without the places where they stand."""
    if isinstance(data, list):
        return [format_invoice_data_to_dict(item) for item in data]
    if isinstance(data, Enum):
        return data.value
    if not isinstance(data, dict):
        return data
    if data.keys() == {"value", "bound_box", "page_index"}:
        return format_invoice_data_to_dict(data["value"])
    return {name: format_invoice_data_to_dict(value) for name, value in data.items()}


@contextlib.contextmanager
def open_pdf(path: pathlib.Path | str, poppler_path: pathlib.Path | str | None = None) -> typing.Iterator[typing.Any]:
    if not pathlib.Path(path).is_file():
        raise FileNotFoundError(f"Input file not found: {path}")
    pdf = create_pdf_robot(poppler_path=poppler_path)
    try:
        pdf.parse(path)
        yield pdf
    finally:
        pdf.close()


def pdf_parse_reader(input_file_path: pathlib.Path | str, order_number_formats: list[str] | None = None,
                     item_identifiers: list[str] | None = None, order_number_ignore_keywords: bool = False,
                     poppler_path: pathlib.Path | str | None = None) -> dict[str, typing.Any]:
    """What can be read on an invoice without the cloud."""
    config = ReaderConfig(order_number_formats=order_number_formats or OrderNumberFormats.PRIMARY_REGEX_9SLASH3,
                          item_identifiers=set(item_identifiers or ()),
                          order_number_ignore_keywords=order_number_ignore_keywords)
    with open_pdf(input_file_path, poppler_path) as pdf:
        return format_invoice_data_to_dict(asdict(InvoiceReader(pdf, reader_config=config).parse()))


def pdf_add_image(input_pdf_path: pathlib.Path | str, output_pdf_path: pathlib.Path | str,
                  image_file_path: pathlib.Path | str, x: int = 0, y: int = 0, width: int | None = None,
                  height: int | None = None, preserve_ratio: bool = True,
                  poppler_path: pathlib.Path | str | None = None) -> None:
    """Puts a picture onto the first page."""
    with open_pdf(input_pdf_path, poppler_path) as pdf:
        if not pathlib.Path(image_file_path).is_file():
            raise FileNotFoundError(f"Image file not found: {image_file_path}")
        pdf.add_image(image_file_path, x, y, width=width, height=height, preserve_ratio=preserve_ratio)
        pdf.save(output_pdf_path)


def pdf_extract_values(pdf_file: pathlib.Path | str, search_elements: Iterable[tuple[str, SearchObject]],
                       poppler_path: pathlib.Path | str | None = None) -> dict[str, typing.Any]:
    """For each name what is found first; None for what is on no page."""
    values = {}
    with open_pdf(pdf_file, poppler_path) as pdf:
        for name, element in search_elements:
            for page in range(pdf.number_of_pages):
                pdf.set_page(page)
                found = pdf.get(element, ignore_exception=True)
                values[name] = process_get_result(found, lambda box: box and box.model_copy(update={"text": box.plain_text}))
                if values[name]:
                    break
    return values


def extract_rows(page_boxes: dict[int, list[tarvik.BoundBox]]) -> list[str]:
    """The lines of all pages; boxes whose upper edges differ by less than 10 pixels stand on one."""
    rows = []
    for boxes in page_boxes.values():
        lines = {}
        for box in boxes:
            top = next((top for top in lines if abs(top - box.y_min) < 10), box.y_min)
            lines.setdefault(top, []).append(box)
        rows += [merge_bboxes(sorted(lines[top], key=lambda box: box.x_min)).plain_text for top in sorted(lines)]
    return rows


def extract_text_from_pdf(robot: DynamicRobot, path: pathlib.Path | str, image_context_enabled: bool = False,
                          ) -> tuple[str, list[np.ndarray] | None]:
    text = "\n".join(extract_rows(PDFExtractTextBoxes(path, force_ocr=True)(robot=robot)))
    return text, PDFConvertToImage(path)(robot=robot) if image_context_enabled else None


def extract_text_from_txt(path: pathlib.Path | str) -> str:
    return pathlib.Path(path).read_text("utf-8", errors="ignore")


def extract_text_from_document(robot: DynamicRobot, path: str, image_context_enabled: bool = False,
                               ) -> tuple[str, list[np.ndarray] | None]:
    extension = pathlib.Path(path).suffix.lower()
    if extension == ".pdf":
        return extract_text_from_pdf(robot, path, image_context_enabled)
    if extension not in (".txt", ".json", ".xml"):
        raise ValueError(f"Unsupported file type: {extension}")
    return extract_text_from_txt(path), None


FIELD_TYPES = {"int": int, "str": str, "float": float, "bool": bool, "list": list, "dict": dict, "Any": typing.Any}


def type_from_text(text: str) -> typing.Any:
    """The type that 'list[str]' names. Nothing in the text is evaluated."""
    def build(node):
        if isinstance(node, ast.Name) and node.id in FIELD_TYPES:
            return FIELD_TYPES[node.id]
        if isinstance(node, ast.Constant) and node.value is None:
            return None
        if isinstance(node, ast.Tuple):
            return tuple(map(build, node.elts))
        if isinstance(node, ast.Subscript):
            return operator.getitem(build(node.value), build(node.slice))
        if isinstance(node, ast.BinOp) and isinstance(node.op, ast.BitOr):
            return typing.Union[build(node.left), build(node.right)]
        raise ValueError(f"Type '{ast.unparse(node)}' is not allowed")
    return build(ast.parse(text.strip(), mode="eval").body)


def create_dynamic_model(model_name: str, fields: dict[str, str]) -> type[pydantic.BaseModel]:
    """A record with these fields, each of which may be missing."""
    return pydantic.create_model(model_name, **{name: (type_from_text(kind) | None, None)
                                                for name, kind in fields.items()})


def extract_structured_data(robot: DynamicRobot, text: str, model: type[pydantic.BaseModel] | dict, instructions: str,
                            images: list[np.ndarray] | None = None) -> ProcessTextResponse:
    return ProcessText(instructions, model, text, images=images)(robot=robot)


def process_document_to_structured_data(
        robot: DynamicRobot, source_value: str, fields: dict[str, str], instructions: str = "",
        model_name: str = "DocumentModel", method: str = "file", image_context_enabled: bool = False,
        json_schema: str = "") -> dict[str, typing.Any] | list[dict[str, typing.Any]]:
    """Lets the AI service fill the fields, or the schema, from a text."""
    text, images = source_value, None
    if method == "screen":
        boxes = tarvik.convert_get_result_to_list(robot.get(tarvik.Text()))
        text = "\n".join(box.plain_text for box in boxes)
        images = [robot.get_current_screen()] if image_context_enabled else None
    elif method == "file":
        text, images = extract_text_from_document(robot, source_value, image_context_enabled)
    elif method == "clipboard":
        if not isinstance(robot, (tarvik.RDPRobot, tarvik.DesktopRobot)):
            raise ValueError("Clipboard extraction is not supported for this robot.")
        text = robot.get_clipboard_text()
    elif method != "text":
        raise ValueError(f"Invalid method: {method}")

    model = json.loads(json_schema) if json_schema else create_dynamic_model(model_name, fields)
    if not instructions.strip():
        instructions = ("Extract information from the document according to the provided schema." if json_schema else
                        f"Extract the following fields from the document: {', '.join(fields)}")
    response = extract_structured_data(robot, text, model, instructions, images)
    return response.response_dict if json_schema else model.parse_obj(response.response_dict).dict()


# The user's own code


def import_from_string(name: str, code: str, reload: bool = False) -> ModuleType:
    """The module of that name; made of the code when there is none yet, or when it shall be made anew."""
    if reload or name not in sys.modules:
        module = ModuleType(name)
        try:
            exec(compile(code, f"<{name}>", "exec"), module.__dict__)
        except SystemExit as ending:
            def run(robot, variables, ending=ending):  # for the block that needs the module
                raise ending
            module.run = run
            return module
        sys.modules[name] = module
    return sys.modules[name]


def run_to_end(steps: typing.Any) -> None:
    """Goes through what a `run` yields, if it yields anything."""
    if isinstance(steps, GeneratorType):
        for _ in steps:
            pass


def split_command(command: str) -> str | list[str]:
    """A command as the system starts it without a shell; Windows splits the text itself."""
    return command if sys.platform == "win32" else shlex.split(command)
