"""Straightens scans that lie a little askew."""

from tarvik._documents import PDFAutoRotatePages, rotate_image, straightened


def auto_rotate_pages(pages):
    """Gives each page as it is, or turned straight."""
    return map(straightened, pages)
