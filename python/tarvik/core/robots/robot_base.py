from tarvik._core import BaseRobot
