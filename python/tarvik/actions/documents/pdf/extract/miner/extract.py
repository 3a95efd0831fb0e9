from tarvik import _documents


def extract_text(pdf_file, dpi, password=None, caching=True, laparams=None, strategy=None, skip_chars=None,
                 collect_chars=False, collect_graphics=False):
    """The words of each page with their places, and on request the characters, lines and rectangles.

    `caching` and `laparams` have no effect any more."""
    return _documents.extract_text_layer(pdf_file, dpi, password, strategy, skip_chars, collect_chars, collect_graphics)
