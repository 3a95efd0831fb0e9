"""Masks and working areas, for the robot's `set`."""

from tarvik._core import (
    ActiveElement, ActiveElementType, BaseMaskElement, BaseWorkingAreaElement, Mask, MaskByDisplay,
    MaskWindowsTaskbar, WorkingArea, WorkingAreaAsIntersection, WorkingAreaByGrid,
)


def _make_abstract(cls, name):
    def __init__(self, *arguments, **named):
        if type(self) is cls:
            raise TypeError(f"{name} cannot be instantiated directly")
        super(cls, self).__init__(*arguments, **named)

    cls.__init__ = __init__


_make_abstract(BaseMaskElement, "BaseMask")
_make_abstract(BaseWorkingAreaElement, "BaseWorkingAreaElement")
