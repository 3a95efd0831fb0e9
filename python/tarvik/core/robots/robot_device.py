from tarvik._core import DesktopRobot, RDPRobot, WebRobot

__all__ = ["DesktopRobot", "WebRobot", "RDPRobot"]
