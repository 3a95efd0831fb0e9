"""The functions that scripts carry with them; the editor calls the same ones while a scenario runs.

Write each as if it stood in a script: what it uses is imported here at the head, or defined here too. Which of the
imports and definitions a script needs is read from the names in it. Nobody imports this file, see support.py.
"""
import contextlib
import datetime
import pathlib
import re
import sys
import typing
from decimal import Decimal
from enum import StrEnum, auto
from types import GeneratorType, ModuleType, TracebackType
from urllib.parse import urlparse

import pandas as pd
import pyodbc
import requests
import tarvik
from babel.dates import format_date, format_datetime, format_timedelta
from babel.numbers import format_decimal
from dateutil.relativedelta import relativedelta
from tarvik.core.robots import DynamicRobot
from tarvik.core.services.device.keyboard import BaseKey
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
        self.status = RunStatus.SUCCESS
        self.exceptions = []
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
        self.context.append((status, suppress, self.status))
        return self

    def __enter__(self):
        pass

    def __exit__(self, kind: type[BaseException] | None, error: BaseException | None, trace: TracebackType | None):
        _, suppress, status_before = self.context.pop()
        if status_before == RunStatus.FAILURE:
            self.status = RunStatus.FAILURE
        if error is None or isinstance(error, Skip):
            return True
        if not isinstance(error, Exception):
            self.status = RunStatus.FAILURE
            return False
        if not suppress:
            self.status = RunStatus.FAILURE
            self.exceptions.append(error)
        return True

    def should_run(self) -> bool:
        status = self.context[-1][0]
        if status == RunStatus.FAILURE:
            return bool(self.exceptions)
        return status == RunStatus.ALWAYS or status == self.status

    def check_should_run(self):
        if not self.should_run():
            raise Skip
        if self.context[-1][0] != RunStatus.SUCCESS:
            self.status = RunStatus.SUCCESS  # for the steps inside; it comes back at the end of this one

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
                       ) -> ResultType | list[ResultType]:
    """What `modifier` makes of the box that was found, of None, or of each of several boxes."""
    if not isinstance(result, list):
        return modifier(result)
    return [modifier(box) for box in tarvik.convert_get_result_to_list(result)]


def convert_match_to_dict(match: re.Match | None) -> dict[int | str, str | None]:
    """The whole text under 0, the groups under their numbers and names."""
    if match is None:
        raise ValueError("Regex match not found. Have you set search object find method to regex?")
    return {0: match.group(0), **dict(enumerate(match.groups(), 1)), **match.groupdict()}


# Values as people write them


def format_to_locale(variable: typing.Any, locale_name: str | None = None, locale_formats: dict | None = None,
                     tz: datetime.tzinfo | None = None) -> typing.Any:
    """Makes a text of a number, a date or a duration. Texts and secrets stay as they are."""
    kind = type(variable).__name__
    if isinstance(variable, (str, tarvik.Secret)) or "Secret" in kind:
        return variable
    formats = locale_formats or {}
    if isinstance(variable, (int, float, Decimal)):
        if not locale_name:
            return str(variable)
        number = int(variable) if isinstance(variable, bool) else variable
        return format_decimal(number, locale=locale_name, **formats.get("decimal", {"group_separator": False}))
    if not isinstance(variable, (datetime.date, datetime.timedelta)):
        raise RuntimeError(f"Cannot automatically convert type '{kind}' to text.")
    if not locale_name:
        raise RuntimeError(f"Locale required to automatically convert type '{kind}' to string.")
    if isinstance(variable, datetime.datetime):
        return format_datetime(variable, tzinfo=tz or get_localzone(), locale=locale_name, **formats.get("datetime", {}))
    if isinstance(variable, datetime.date):
        return format_date(variable, locale=locale_name, **formats.get("date", {}))
    return format_timedelta(variable, locale=locale_name, **formats.get("timedelta", {}))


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


def csv_get_table(file_path: pathlib.Path | str, csv_result: str = "list_of_dict", **options: typing.Any) -> typing.Any:
    """The rows of a CSV file, as texts by the names of their columns, or as a data frame."""
    if not pathlib.Path(file_path).is_file():
        raise FileNotFoundError(f"File not found: {file_path}")
    if csv_result == "pandas_dataframe":
        return pd.read_csv(file_path, **options)
    if csv_result != "list_of_dict":
        raise ValueError(f"Unknown result type: {csv_result}")
    if options.get("decimal", ".") == ".":
        options["dtype"] = str  # "007" is no number
    table = pd.read_csv(file_path, **options)
    return [{column: str(cell) for column, cell in row.items()} for row in table.to_dict("records")]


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
    response = requests.post(str(webhook_url), timeout=30, json={"text": message_text})
    if response.status_code != 200:
        raise ValueError(f"Failed to send message. Status code: {response.status_code}, Response: {response.text}")


# The user's own code


def import_from_string(name: str, code: str, reload: bool = False) -> ModuleType:
    """The module of that name; made of the code when there is none yet, or when it shall be made anew."""
    if reload or name not in sys.modules:
        module = ModuleType(name)
        exec(compile(code, f"<{name}>", "exec"), module.__dict__)
        sys.modules[name] = module
    return sys.modules[name]


def run_to_end(steps: typing.Any) -> None:
    """Goes through what a `run` yields, if it yields anything."""
    if isinstance(steps, GeneratorType):
        for _ in steps:
            pass
