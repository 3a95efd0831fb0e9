import sys
from pathlib import Path

import pytest

import tarvik
from tarvik.modules.pdf import PDFConvertor
from tarvik_editor import support

sys.path.append(str(Path(__file__).parents[2] / "python"))
from test_pdf import write  # noqa: E402


@pytest.fixture
def pdf(tmp_path):
    return write(tmp_path / "order.pdf", "Order 7, tel. 030/123-45", "Total 12")


def test_values_are_found_on_any_page(pdf):
    found = support.pdf_extract_values(pdf, [("total", tarvik.Text("Total")), ("tax", tarvik.Text("Tax")),
                                             ("order", tarvik.Text(""))])
    assert found["total"].text == "Total" and found["tax"] is None
    assert found["order"].text == "Order 7, tel. 030/123-45"  # as on the page, where searches see "030 / 123 - 45"
    with pytest.raises(FileNotFoundError, match="Input file not found: none.pdf"):
        support.pdf_extract_values("none.pdf", [])


def test_a_picture_is_put_onto_the_first_page(pdf, tmp_path):
    picture = tmp_path / "stamp.png"
    black = (b"\x89PNG\r\n\x1a\n\0\0\0\rIHDR\0\0\0\x01\0\0\0\x01\x08\0\0\0\0:~\x9bU\0\0\0\nIDATx\x9cc`\0\0\0\x02\0\x01H\xaf\xa4q"
             b"\0\0\0\0IEND\xaeB`\x82")
    picture.write_bytes(black)
    with pytest.warns(DeprecationWarning):
        support.pdf_add_image(pdf, tmp_path / "stamped.pdf", picture, 100, 200, 50, 50)
    first, second = PDFConvertor(tmp_path / "stamped.pdf")
    assert first[225, 125].max() == 0 and second[225, 125].min() == 255
    with pytest.raises(FileNotFoundError, match="Image file not found"):
        support.pdf_add_image(pdf, tmp_path / "stamped.pdf", tmp_path / "none.png")


def test_other_files_are_read_as_text(tmp_path):
    (tmp_path / "a.JSON").write_bytes(b'{"a": "\xff"}')
    assert support.extract_text_from_document(None, str(tmp_path / "a.JSON")) == ('{"a": ""}', None)
    with pytest.raises(ValueError, match="Unsupported file type: .csv"):
        support.extract_text_from_document(None, "a.csv")
