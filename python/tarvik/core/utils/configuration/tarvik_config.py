from tarvik._core import TarvikConfig
