"""Thresholds of text similarity, and the marks of messages and files."""

from tarvik._core import (
    REGEX_FORCE_UNICODE_FLAG, LoggingConstants, SemanticDistanceJaroWinklerConstants, SerializationConstants,
)
