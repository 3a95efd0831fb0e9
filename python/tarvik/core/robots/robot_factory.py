"""Functions that make robots, ready to work."""

from tarvik._core import (
    connect_to_webdriver, create_desktop_robot, create_env_robot, create_rdp_robot, create_rdp_robot_v2,
    create_robot_by_type, create_static_robot, create_web_robot,
)

__all__ = [
    "create_web_robot", "connect_to_webdriver", "create_desktop_robot", "create_static_robot", "create_env_robot",
    "create_rdp_robot_v2", "create_rdp_robot", "create_robot_by_type",
]
