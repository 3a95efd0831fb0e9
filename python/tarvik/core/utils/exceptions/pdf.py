from .base import TarvikException

__all__ = [
    "PDFError", "PDFSyntaxError", "PDFTextExtractionError", "PDFIndexPageError", "PDFTimeoutError",
    "PDFEncryptionError",
]


class PDFError(TarvikException):
    pass


class PDFSyntaxError(PDFError, TypeError):
    """The content of a PDF is malformed."""


class PDFTextExtractionError(PDFError):
    pass


class PDFIndexPageError(PDFError, IndexError):
    """The document does not have this page."""


class PDFTimeoutError(PDFError, TimeoutError):
    """Converting pages to images took too long."""


class PDFEncryptionError(PDFError):
    pass
