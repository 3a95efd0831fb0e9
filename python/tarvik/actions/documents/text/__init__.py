from tarvik._documents import ImageExtractStructuredText

from .process import ProcessText
