from tarvik import _documents
from tarvik.actions.base import DirectRobotAction
from tarvik.core.actions.base import Result


class PDFRobotDirectAction(DirectRobotAction[Result]):
    """An action for PDF files. A subclass does its work in `execute`."""


for _action in ("PDFConvertToImage", "PDFExtractTextBoxes", "PDFExtractComponents", "PDFExtractStructuredText",
                "PDFSplitPages", "PDFAddText", "PDFAddImage", "PDFMergeFiles", "PDFAutoRotatePages"):
    PDFRobotDirectAction.register(getattr(_documents, _action))
