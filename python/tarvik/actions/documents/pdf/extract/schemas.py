from tarvik._documents import PDFAttachment, PDFComment, PDFComponents
