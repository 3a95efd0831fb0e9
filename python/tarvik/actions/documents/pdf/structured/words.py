from tarvik._documents import extract_lines, extract_text, extract_words, group_chars_by_row

from .spatial import filter_chars as find_predicate_matches
