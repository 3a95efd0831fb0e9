from tarvik._documents import MAX_PDF_DPI, convert_pdf_to_images


class PDFConvertor:
    """The pages of a PDF file as pictures, drawn at once. Time-out and path have no effect any more."""

    def __init__(self, path_to_pdf, timeout=60, poppler_path=None, dpi=MAX_PDF_DPI):
        self._images, self._dpi = convert_pdf_to_images(path_to_pdf, max_dpi=dpi)

    @property
    def images(self):
        return self._images

    @property
    def dpi(self):
        """Pixels an inch."""
        return self._dpi

    def __getitem__(self, index):
        return self._images[index]

    def __iter__(self):
        return iter(self._images)

    def __len__(self):
        return len(self._images)
