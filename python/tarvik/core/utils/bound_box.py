"""Rectangles on the screen and what was recognised in them."""

from tarvik._core import Area, BoundBox, IconInfo, Point, UiSize, align_y_coordinates, draw_boxes, merge_bboxes

__all__ = ["Area", "BoundBox", "IconInfo", "Point", "UiSize", "align_y_coordinates", "draw_boxes", "merge_bboxes"]
