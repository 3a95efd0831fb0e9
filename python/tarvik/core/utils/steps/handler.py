from tarvik._core import StepsRunHandler
