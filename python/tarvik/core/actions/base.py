"""How actions wait after an input."""

from typing import Union

from tarvik._core import IMPLICIT_WAIT, ImplicitWait

WAIT_TYPE = Union[float, int, bool, ImplicitWait, None]
