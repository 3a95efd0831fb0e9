"""Reads an invoice, and draws on its pages where each value stands: python3 invoice.py [invoice.pdf]"""

import sys
from pathlib import Path

from tarvik.core.utils.bound_box import draw_boxes
from tarvik.core.utils.file_utils import save_image
from tarvik.modules.pdf import create_pdf_robot
from tarvik.modules.reader import InvoiceReader


def places(invoice):
    """The fields of an invoice that stand somewhere, at any depth."""
    for name in getattr(invoice, "__dataclass_fields__", ()):
        value = getattr(invoice, name)
        for part in value if isinstance(value, list) else [value]:
            if getattr(part, "bound_box", None):
                yield part
            else:
                yield from places(part)


file = Path(sys.argv[1]) if len(sys.argv) > 1 else Path(__file__).parent / "pages" / "invoice.pdf"
robot = create_pdf_robot(file)
invoice = InvoiceReader(robot).parse()
for column, value in invoice.to_dict().items():
    if value is not None and str(value).strip(" ,"):
        print(f"{column:<34} {value}")

for index, page in enumerate(robot.pages):
    boxes = [field.bound_box for field in places(invoice) if field.page_index == index]
    picture = Path(f"{file.stem}-{index + 1}.png")
    save_image(picture, draw_boxes(page, boxes))
    print(f"{len(boxes)} values are marked in {picture}")
robot.close()
