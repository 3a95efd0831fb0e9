"""Results and texts in the form that a script needs."""

from tarvik._core import (
    convert_get_result_to_box, convert_get_result_to_list, convert_to_datetime, convert_to_decimal,
    convert_to_word_boxes,
)
