from typing import Type, Union

__all__ = [
    "TarvikException", "ValidationError", "WorkingAreaError", "ScreenNotStableError", "ImageError",
    "ReconnectingError", "ImageNotSetError", "ClipboardException", "StepWarningException", "CUSTOM_EXCEPTION_TYPE",
]

# What a search may raise in place of its own failure: a kind, a ready exception, or nothing.
CUSTOM_EXCEPTION_TYPE = Union[Type[BaseException], BaseException, None]


class TarvikException(Exception):
    """The root of the runtime's failures."""


class ValidationError(ValueError):
    """A record was given values that do not fit. `problems` holds a (path, message) for each."""

    subject = ""
    problems = ()


class WorkingAreaError(TarvikException):
    """A working area could not be set up. `areas` were wanted."""

    def __init__(self, message="", areas=None):
        super().__init__(message or f"Working area not found for areas {areas}")
        self.areas = areas


class ScreenNotStableError(TarvikException):
    """The screen did not settle; an animation is likely running."""


class ImageError(TarvikException):
    """An image operation failed."""


class ReconnectingError(TarvikException):
    """The remote-desktop session is reconnecting."""


class ImageNotSetError(TarvikException):
    """A static robot has no picture to work on."""

    def __init__(self, message=""):
        super().__init__(message or "Image for the robot was not set, use `set_image` or `get(..., screen=...)`")


class ClipboardException(TarvikException):
    """The clipboard of a remote desktop did not work."""


class StepWarningException(TarvikException):
    """Ends a step as a warning instead of a crash."""
