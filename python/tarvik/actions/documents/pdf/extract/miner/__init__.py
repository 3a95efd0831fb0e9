"""The text layer of PDF files, and what to do with characters whose meaning a file does not tell."""

from .extract import extract_text
from .fallback import (
    CharFallbackStrategy, CharmapFallbackStrategy, HaltCharFallbackStrategy, SinkCharFallbackStrategy,
)
from tarvik._documents import MinerExtraction
