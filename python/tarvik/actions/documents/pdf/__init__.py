"""Actions for PDF files. Scripts make them with their arguments, and call them with any robot:

    words = PDFExtractTextBoxes("invoice.pdf")(robot)
    paid = PDFAddText("invoice.pdf", "PAID", (100, 50), font_size=40)(robot)

Pages are counted from 0, but from 1 in texts such as "1-3,5". Places are pixels of a page as robots see it.
"""

from .cut import PDFFindAndCutPages, PDFSplitPages
from .constants import PDFTextFonts
from .extract import PDFConvertToImage, PDFExtractComponents, PDFExtractTextBoxes
from .modify import PDFAddImage, PDFAddText, PDFMergeFiles
from .rotate import PDFAutoRotatePages
from .structured.action import PDFExtractStructuredText

__all__ = [
    "PDFConvertToImage", "PDFExtractTextBoxes", "PDFExtractComponents", "PDFExtractStructuredText",
    "PDFFindAndCutPages", "PDFSplitPages", "PDFAddText", "PDFAddImage", "PDFMergeFiles", "PDFAutoRotatePages",
    "PDFTextFonts",
]
