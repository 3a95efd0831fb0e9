"""The functions that scripts carry with them; the editor calls the same ones while a scenario runs.

Write each as if it stood in a script: what it uses is imported here at the head, or defined here too. Which of the
imports and definitions a script needs is read from the names in it. Nobody imports this file, see support.py.
"""
import contextlib
import datetime
import typing
from enum import StrEnum, auto
from types import TracebackType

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
