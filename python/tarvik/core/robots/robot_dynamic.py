from tarvik._core import DynamicRobot

__all__ = ["DynamicRobot"]

# One method takes both forms.
DynamicRobot._type_text_with_element = DynamicRobot._type_text_without_element = DynamicRobot.type_text
