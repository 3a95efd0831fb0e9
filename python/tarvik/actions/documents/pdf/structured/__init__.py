"""Texts that know where each of their characters stands: of PDF pages, or of any recognised picture."""

from .models import Char, DocumentText, FontInfo, Line, PageText, Word
from .sources import ocr_boxes_to_chars
from .spatial import crop, filter_chars, outside_bbox, within_bbox
from .words import extract_lines, extract_text, extract_words
