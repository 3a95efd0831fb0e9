from tarvik._core import DatabaseConfig
