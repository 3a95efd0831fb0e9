from tarvik._documents import DEFAULT_PDF_DPI, MAX_PDF_DPI, MAX_PDF_IMAGE_SIZE, PDFTextFonts
