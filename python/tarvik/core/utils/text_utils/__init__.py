"""How texts of a screen and searched texts are compared."""

from tarvik._core import (
    JaroDistance, add_whitelist_unidecode_symbol, get_jaro_sim, normalize_regex, normalize_string,
    normalize_string_for_regex, unidecoded_chars,
)

__all__ = [
    "get_jaro_sim", "JaroDistance", "normalize_string", "normalize_regex", "normalize_string_for_regex",
    "UNIDECODED_CHARS", "add_whitelist_unidecode_symbol",
]


def __getattr__(name):
    if name == "UNIDECODED_CHARS":
        return unidecoded_chars()
    raise AttributeError(f"module {__name__!r} has no attribute {name!r}")
