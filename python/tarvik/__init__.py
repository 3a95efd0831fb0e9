"""Works a screen as a person does: looks, finds, clicks, types and reads."""

from tarvik._core import Secret
