from abc import ABC, abstractmethod

from tarvik.core.utils.logging import get_logger_advanced


class DirectRobotAction(ABC):
    """An action that needs a robot's services, but not its screen.

    Scripts make it with its arguments, and then call it with the robot. A subclass does its work in `execute`."""

    def __init__(self, logger_tag="actions"):
        package = (type(self).__module__.split(".") + ["scripts"])[1]
        self._logger = get_logger_advanced(f"{package}.{logger_tag}.{type(self).__name__}")

    def __call__(self, robot):
        name = type(self).__name__
        self._logger.attach_robot_id(robot.robot_id)
        self._logger.debug("[ACTION] [start] %s", name)
        result = self.execute(robot.ser_fact)
        self._logger.debug("[ACTION] [end] %s", name)
        return result

    @abstractmethod
    def execute(self, service_factory):
        """Does the work with the services of one robot."""
