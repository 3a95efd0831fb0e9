from tarvik._documents import is_serif_font, is_symbolic_font, normalize_font_name
