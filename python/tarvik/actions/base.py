from tarvik.core.actions.base import BaseRobotAction, Result


class DirectRobotAction(BaseRobotAction[Result]):
    """An action that needs a robot's services, but not its screen.

    Scripts make it with its arguments, and then call it with the robot. A subclass does its work in `execute`."""

    def __init__(self, logger_tag="actions"):
        super().__init__(logger_tag)

    def __call__(self, robot) -> Result:
        return super().__call__(robot.ser_fact)
