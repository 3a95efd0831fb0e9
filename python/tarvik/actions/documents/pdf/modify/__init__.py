"""Changes PDF files. The source stays as it is."""

from tarvik._documents import PDFAddImage, PDFAddText, PDFMergeFiles
