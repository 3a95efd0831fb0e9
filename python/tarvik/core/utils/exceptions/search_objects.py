from tarvik._core import save_failed_screen

from .base import TarvikException

__all__ = [
    "SearchObjectError", "TooManyElementsError", "ElementIndexError", "ReferenceElementError", "AndElementError",
    "BoundaryElementError", "CheckCommandError", "ScrollEndException", "IGNORABLE_SEARCH_OBJECT_EXCEPTIONS",
    "save_exception_debug_images",
]


def _as_list(elements):
    if elements is None:
        return []
    return list(elements) if isinstance(elements, (list, tuple)) else [elements]


class SearchObjectError(TarvikException):
    """A search found nothing. `elements` were searched for, `screen` is where."""

    elements = ()
    screen = None

    def __init__(self, message="", elements=None, screen=None):
        self.elements = _as_list(elements)
        self.screen = screen
        if not message and self.elements:
            names = ", ".join(map(str, self.elements))
            message = f"Object{'s' if len(self.elements) > 1 else ''} {names} not found"
        super().__init__(message)

    def __reduce__(self):
        # Search objects stay in their process; the message names them.
        return type(self), self.args, {**vars(self), "elements": []}


class TooManyElementsError(SearchObjectError):
    """More boxes matched than the operation allows."""

    number_of_elements = None

    def __init__(self, message="", element=None, screen=None, number_of_elements=None):
        super().__init__(message or f"Too many elements ({number_of_elements}) found for {element}", element, screen)
        self.number_of_elements = number_of_elements


class ElementIndexError(SearchObjectError):
    """The `element_index` of a search object is beyond its results."""

    element_index = None
    number_of_results = None

    def __init__(self, message="", element=None, screen=None, element_index=None, number_of_results=None):
        super().__init__(message or f"Element index {element_index} out of range, only {number_of_results} "
                                    f"result(s) found for {element}", element, screen)
        self.element_index = element_index
        self.number_of_results = number_of_results


class ReferenceElementError(SearchObjectError):
    """The element beside which something was searched is not there."""

    def __init__(self, message="", element=None, screen=None):
        super().__init__(message or f"Reference element {element} not found", element, screen)


class AndElementError(SearchObjectError):
    """One of the objects of an `And` is not there."""


class BoundaryElementError(SearchObjectError):
    """A boundary of a `BoundaryArea` is not there."""


class CheckCommandError(SearchObjectError):
    """The screen is not as a check wants it."""


class ScrollEndException(SearchObjectError):
    """Scrolling reached the end without finding the element."""


def save_exception_debug_images(exception, output_dir, prefix=None):
    """Saves the screen of a failed search as "<prefix>_error_<time>.png". Gives its path, or None without a screen.

    The folder is made in any case.
    """
    return save_failed_screen(getattr(exception, "screen", None), output_dir, prefix)


# An alternative of `Or` that fails so has found nothing, and the next one is tried.
IGNORABLE_SEARCH_OBJECT_EXCEPTIONS = (
    ElementIndexError, ReferenceElementError, AndElementError, BoundaryElementError,
)
