"""Regular expressions for normalised texts."""

from tarvik.core.utils.text_utils import (
    __getattr__, add_whitelist_unidecode_symbol, normalize_regex, normalize_string_for_regex,
)

__all__ = ["UNIDECODED_CHARS", "normalize_regex", "normalize_string_for_regex", "add_whitelist_unidecode_symbol"]
