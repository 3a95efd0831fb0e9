"""A robot that reads PDF files as others read a screen:

    robot = create_pdf_robot("invoice.pdf")
    total = robot.get(tarvik.OnTheRight(tarvik.Text(), tarvik.Text("Total")))
    print(total.plain_text, tarvik.convert_to_decimal(total.plain_text))
"""

from tarvik._documents import MultiPDFRobot, PDFAttachment, PDFComment, PDFRobot, PDFTextFonts, create_pdf_robot
from tarvik.core.utils.exceptions import PDFEncryptionError, PDFError, PDFIndexPageError, PDFSyntaxError

from .convertor import PDFConvertor

__all__ = [
    "create_pdf_robot", "PDFRobot", "MultiPDFRobot", "PDFConvertor", "PDFTextFonts", "PDFAttachment", "PDFComment",
    "PDFError", "PDFSyntaxError", "PDFIndexPageError", "PDFEncryptionError",
]
