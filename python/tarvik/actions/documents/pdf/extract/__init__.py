"""What stands in a PDF file. Without texts of its own, recognition reads its pages."""

from tarvik._documents import (
    PDFAttachment, PDFComment, PDFComponents, PDFConvertToImage, PDFExtractComponents, PDFExtractTextBoxes,
)
