"""Reading and drawing PDF files, beside poppler's own tools."""

import statistics
import subprocess
import time
from pathlib import Path

from tarvik.actions.documents.pdf import PDFSplitPages
from tarvik.actions.documents.pdf.extract.miner import extract_text
from tarvik.actions.documents.pdf.extract.utils import convert_pdf_to_images
from tarvik.modules.pdf import create_pdf_robot

PAGES = 300
TEXT = Path(__file__).parents[1] / "docs/architecture.md"


def printed_document():
    """As a browser makes it."""
    words = TEXT.read_text().replace("<", "").split()
    text = " ".join(words[i % len(words)] for i in range(450 * PAGES))
    Path("text.html").write_text(f"<meta charset=utf-8><body style='font: 16px serif'>{text}")
    subprocess.run(["chromium", "--headless", "--no-sandbox", "--disable-gpu", "--user-data-dir=profile",
                    "--print-to-pdf=text.pdf", "text.html"], stderr=subprocess.DEVNULL, check=True)
    return Path("text.pdf")


def seconds(work):
    started = time.perf_counter()
    work()
    return time.perf_counter() - started


def beside(work, *command):
    """The usual times of both, in turn, so that the same other work disturbs them."""
    rival = lambda: subprocess.run(command, stdout=subprocess.DEVNULL, check=True)
    return [statistics.median(times) for times in zip(*[(seconds(work), seconds(rival)) for _ in range(7)])]


def times(context):
    """Ours and poppler's: for the words of all pages, and for ten pages as pictures."""
    document = printed_document()
    robot = create_pdf_robot(global_context=context)
    ten_pages, = PDFSplitPages(document, ["1-10"], "ten.pdf")(robot)
    return (beside(lambda: extract_text(document, 200), "pdftotext", "-bbox", document, "/dev/null"),
            beside(lambda: convert_pdf_to_images(ten_pages), "pdftoppm", "-r", "200", ten_pages))
