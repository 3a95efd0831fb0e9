from tarvik._core import LoggingConstants
