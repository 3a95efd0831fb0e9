"""What the actions for PDF files share."""

from tarvik._core import TemporaryFileStorage
from tarvik._documents import PageInfo, calculate_dynamic_dpi, generate_modified_pdf_name, parse_page_ranges

tmp_file_storage = TemporaryFileStorage()
"""Where actions write that are told no other place. It disappears when the process ends."""
