from tarvik._core import DynamicRobot

__all__ = ["DynamicRobot"]
