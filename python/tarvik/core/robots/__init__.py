"""Robots work a screen: a desktop, a browser, a remote machine, or pictures."""

from .robot_base import BaseRobot
from .robot_device import DesktopRobot, RDPRobot, WebRobot
from .robot_dynamic import DynamicRobot
from .robot_static import StaticRobot

__all__ = ["BaseRobot", "DynamicRobot", "DesktopRobot", "WebRobot", "RDPRobot", "StaticRobot"]
