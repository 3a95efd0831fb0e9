"""Areas made of boxes, for scripts that choose where to search."""

from tarvik._core import expand_area_to_border, get_min_area_from_reference, get_min_enclosing_area
