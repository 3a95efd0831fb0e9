"""Where characters come from."""

from .ocr import ocr_boxes_to_chars
