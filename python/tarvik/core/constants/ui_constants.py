"""The words for what stands on a screen and how to look for it."""

from tarvik import _core
from tarvik._core import (
    ActiveElementType, BBoxExtraConstants, BBoxExtraNonComparableKeys, BoundaryType, FindMethod, IconCategory,
    LayoutAnchor, LayoutComparisonMode, LayoutPositions, ScrollOption, SearchObjectType, TarvikCoreElementLabels,
    UIElementType, WorkingAreaLimit,
)


class DeprecatedBoundaryType:
    """The former name of BoundaryType. Gives its members, with a warning."""

    def __getattr__(self, name):
        if name.startswith("__"):
            raise AttributeError(name)
        return _core.deprecated_working_area_method(name)


deprecated_working_area_method = DeprecatedBoundaryType()
