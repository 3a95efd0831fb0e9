"""What to look for on a screen."""

from typing import Union

from tarvik._core import (
    Above, And, Area, Below, BoundaryArea, BoundBox, Button, CheckBox, ClosestElement, Color, CustomBox, Icon, Image,
    Input, InternalElement, LargestSize, Number, OnTheLeft, OnTheRight, Or, PositionalSearchObject, RadioButton,
    RegexFactory, RegexText, SearchObject, TableAnchor, Text, TextArea, TextFactory, Toggle,
)
from tarvik._core import CustomSearchObject as _CustomSearchObject


class CustomSearchObject(_CustomSearchObject):
    """Base of search objects that a script names itself.

    class LoginButton(CustomSearchObject):
        def __init__(self):
            super().__init__(Button("Log in") | Button("Sign in"))
    """

    def __init__(self, object_to_find):
        super().__init__(object_to_find, type(self).__name__)


# Wherever something is searched, a rectangle may stand for itself.
SearchObjectArea = Union[SearchObject, Area, BoundBox]

__all__ = [
    "TableAnchor", "SearchObject", "InternalElement", "PositionalSearchObject", "ClosestElement", "Text", "Input",
    "Button", "CheckBox", "RadioButton", "Toggle", "TextArea", "Icon", "Number", "RegexText", "OnTheLeft",
    "OnTheRight", "Above", "Below", "Or", "And", "Image", "Color", "CustomBox", "CustomSearchObject", "BoundaryArea",
    "LargestSize", "TextFactory", "RegexFactory", "SearchObjectArea",
]
