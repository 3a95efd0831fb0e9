"""The bases of actions that scripts write, and how actions wait after an input."""

from abc import ABC, abstractmethod
from typing import Generic, TypeVar, Union

from tarvik._core import IMPLICIT_WAIT, ImplicitWait
from tarvik.core.utils.logging import get_logger_advanced

WAIT_TYPE = Union[float, int, bool, ImplicitWait, None]

Result = TypeVar("Result")


class BaseAction(ABC, Generic[Result]):
    """Some work, made with its arguments and then called. The log tells when it starts and ends.

    A subclass does its work in `execute`."""

    def __init__(self, logger_tag, *_, **__):
        package = (type(self).__module__.split(".") + ["scripts"])[1]
        self._logger = get_logger_advanced(f"{package}.{logger_tag}.{type(self).__name__}")

    def __call__(self, *arguments, **named) -> Result:
        name = type(self).__name__
        self._logger.debug("[ACTION] [start] %s", name)
        result = self.execute(*arguments, **named)
        self._logger.debug("[ACTION] [end] %s", name)
        return result

    @abstractmethod
    def execute(self, *arguments, **named) -> Result:
        """Does the work."""


class BaseRobotAction(BaseAction[Result]):
    """An action that works with the services of one robot: `action(robot.ser_fact)`."""

    def __call__(self, service_factory) -> Result:
        self._logger.attach_robot_id(service_factory.robot_id)
        return super().__call__(service_factory)

    @abstractmethod
    def execute(self, service_factory) -> Result:
        """Does the work with the services of one robot."""
