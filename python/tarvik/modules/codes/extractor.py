from tarvik._codes import ZBarSymbol, read_codes


class CodesExtractor:
    """Reads codes on the pages of a PDF robot, of a PDFConvertor, or on a list of pictures."""

    def __init__(self, pdf_data=None):
        self._images = _images_of(pdf_data)

    def qr_codes(self, page=0):
        return self.any_codes(page, [ZBarSymbol.QRCODE])

    def bar_codes(self, page=0):
        return self.any_codes(page, [ZBarSymbol.CODE39, ZBarSymbol.CODE93, ZBarSymbol.CODE128])

    def any_codes(self, page, code_types):
        return self.any_codes_img(self._images[page], code_types)

    @staticmethod
    def any_codes_img(image, code_types):
        return read_codes(image, list(code_types))


def _images_of(pdf_data):
    from tarvik.modules.pdf import PDFConvertor, PDFRobot

    if pdf_data is None:
        return []
    if isinstance(pdf_data, PDFRobot):
        return pdf_data.pages
    if isinstance(pdf_data, PDFConvertor):
        return list(pdf_data)
    if isinstance(pdf_data, list):
        return pdf_data
    raise TypeError(f"Unsupported type '{type(pdf_data)}' of input argument")
