from tarvik._core import StaticRobot
