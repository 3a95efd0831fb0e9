
import pickle

import numpy
import pytest

import tarvik
from tarvik.actions.documents.pdf import (
    PDFAddImage, PDFAddText, PDFConvertToImage, PDFExtractComponents, PDFExtractStructuredText, PDFExtractTextBoxes,
    PDFFindAndCutPages, PDFMergeFiles, PDFSplitPages, PDFTextFonts,
)
from tarvik.actions.documents.pdf.base import PDFRobotDirectAction
from tarvik.actions.documents.pdf.extract.miner import CharFallbackStrategy, CharmapFallbackStrategy, extract_text
from tarvik.actions.documents.pdf.extract.utils import convert_pdf_to_images, get_images_recursive
from tarvik.actions.documents.pdf.structured import Char, extract_words
from tarvik.core.utils.exceptions import PDFTextExtractionError
from tarvik.core.utils.file_utils import save_image
from tarvik.modules.pdf import PDFAttachment, PDFConvertor, PDFIndexPageError, create_pdf_robot


def write(path, *pages, font="/Subtype /Type1 /BaseFont /Helvetica"):
    """A PDF file with a line of text on each page. Readers find its objects without a table."""
    objects = ["<< /Type /Catalog /Pages 2 0 R >>",
               f"<< /Type /Pages /Count {len(pages)} /Kids [{' '.join(f'{4 + 2 * i} 0 R' for i in range(len(pages)))}] >>",
               f"<< /Type /Font {font} >>"]
    for i, text in enumerate(pages):
        content = f"BT /F1 12 Tf 72 700 Td ({text}) Tj ET"
        objects += [f"<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents {5 + 2 * i} 0 R "
                    "/Resources << /Font << /F1 3 0 R >> >> >>",
                    f"<< /Length {len(content)} >>\nstream\n{content}\nendstream"]
    body = "".join(f"{number} 0 obj\n{content}\nendobj\n" for number, content in enumerate(objects, 1))
    path.write_text(f"%PDF-1.7\n{body}trailer << /Root 1 0 R /Size {len(objects) + 1} >>\n")
    return path


@pytest.fixture
def robot(tmp_path):
    robot = create_pdf_robot(write(tmp_path / "a.pdf", "Total 12", "Page 2"))
    yield robot
    robot.close()


def test_robot_reads_a_file(robot, tmp_path):
    assert robot.is_digital and robot.number_of_pages == 2 and robot.source_file == tmp_path / "a.pdf"
    assert robot.get(tarvik.OnTheRight(tarvik.Number(), tarvik.Text("Total"))).text == "12"
    assert [page.shape for page in robot.pages] == [(2327, 1645, 3)] * 2
    assert [(name, same is robot) for name, same in robot] == [("a.pdf", True)] and len(robot) == 1
    with pytest.raises(PDFIndexPageError, match="only 2 pages") as raised:
        robot.set_page(2)
    assert isinstance(raised.value, IndexError)
    with pytest.raises(FileNotFoundError):
        robot.parse(tmp_path / "none.pdf")
    with pytest.raises(IsADirectoryError):
        robot.parse(tmp_path)


def test_subscribers_hear_of_new_files(robot, tmp_path):
    calls = []
    robot.register_pdf_changed_subscriber(lambda: calls.append(robot.source_file.name))
    with pytest.raises(TypeError, match="'3' is not callable"):
        robot.register_pdf_changed_subscriber(3)
    assert robot.parse(write(tmp_path / "b.pdf", "other"), page_id=None) is robot
    assert calls == ["b.pdf"] and robot.current_page is None


def test_several_files_come_one_after_the_other(tmp_path):
    robot = create_pdf_robot([write(tmp_path / f"{name}.pdf", name) for name in ("one", "two")])
    assert [(name, current.get(tarvik.Text()).text) for name, current in robot] == [("one.pdf", "one"), ("two.pdf", "two")]
    assert robot.source_file is None and robot.loaded_files == ["one.pdf", "two.pdf"]
    robot.close()


def test_old_methods_still_edit(robot, tmp_path):
    with pytest.warns(DeprecationWarning, match="PDFAddText"):
        robot.add_text("Paid", 100, 100, PDFTextFonts.HELVETICA, size=30)
    robot.save(tmp_path / "paid.pdf")
    words = PDFExtractTextBoxes(tmp_path / "paid.pdf")(robot)
    assert [word.text for word in words[0]] == ["Paid", "Total", "12"]


def test_actions_run_with_any_robot(robot, tmp_path):
    source = tmp_path / "a.pdf"
    assert isinstance(PDFConvertToImage(source), PDFRobotDirectAction)
    assert PDFConvertToImage(source, max_dpi=72)(robot)[0].shape == (842, 595, 3)
    components = PDFExtractComponents(str(source))(robot)
    assert components.is_digital and components.texts == {0: ["Total", "12"], 1: ["Page", "2"]}
    assert components.images == {0: [], 1: []}
    assert type(components)(page_boxes={0: []}, images={0: []}, number_of_pages=1).texts == {0: []}
    save_image(tmp_path / "lamp.png", numpy.full((4, 6, 3), 9, numpy.uint8))
    pictured = PDFExtractComponents(PDFAddImage(source, tmp_path / "lamp.png", (100, 100))(robot))(robot)
    pictured.file_attachments = [PDFAttachment(name="a", content=b"\xff")]
    received = pickle.loads(pickle.dumps(pictured))
    assert (received.images[0][0] == 9).all() and received.images[0][0].shape == (4, 6, 3)
    assert received.file_attachments[0].content == b"\xff"
    assert PDFExtractStructuredText(source, pages="2")(robot).split() == ["Page", "2"]
    assert PDFExtractStructuredText(source)(robot).count("\f") == 1
    first, = PDFSplitPages(source, ["1"], tmp_path)(robot=robot)
    merged = PDFMergeFiles([source, PDFAddText(first, "new", (10, 10))(robot)], tmp_path / "all.pdf")(robot)
    assert [len(page) for page in PDFExtractTextBoxes(merged)(robot).values()] == [2, 2, 3]
    assert PDFFindAndCutPages()(robot) == source
    with pytest.raises(ValueError, match="not been set"):
        PDFFindAndCutPages().robot


def test_scripts_decide_about_unknown_characters(tmp_path):
    path = write(tmp_path / "odd.pdf", "AB", font="/Subtype /TrueType /BaseFont /Odd /Encoding << /Differences [65 /g99] >>")

    class Asking(CharFallbackStrategy):
        def handle_undefined_character(self, font, cid):
            if cid != 65:
                raise PDFTextExtractionError("unknown")
            return f"{font.basefont}{cid}"

    def read(strategy=None):
        return [word.text for word in extract_text(path, 72, strategy=strategy).page_boxes[0]]

    assert read(Asking()) == ["Odd65B"] and read(CharmapFallbackStrategy({65: "x"})) == ["xB"]
    with pytest.raises(PDFTextExtractionError, match="cid=65 font=<PDFTrueTypeFont: basefont='Odd'>"):
        read()


def test_pages_are_pictures(tmp_path):
    path = write(tmp_path / "a.pdf", "Total")
    images, dpi = convert_pdf_to_images(path)
    assert dpi == 199 and images[0].dtype == numpy.uint8
    pages = PDFConvertor(path, dpi=100)
    assert pages.dpi == 100 and len(pages) == 1 and pages[0].shape == (1169, 826, 3)


def test_images_of_forms_are_listed():
    image, form = {"/Subtype": "/Image"}, {"/Subtype": "/Form"}
    form["/Resources"] = {"/XObject": {"/Own": form, "/Im": image}}
    assert get_images_recursive({"/XObject": {"/F": form}}) == [image] and get_images_recursive(None) == []


def test_characters_make_words():
    chars = [Char(x_min=x, y_min=0, x_max=x + 10, y_max=10, text=text) for x, text in ((0, "a"), (10, "b"), (40, "c"))]
    assert pickle.loads(pickle.dumps(chars)) == chars and chars[0] != chars[0].model_copy(update={"text": "b"})
    words = extract_words(chars)
    assert [(word.text, word.x_max) for word in words] == [("ab", 20), ("c", 50)]
    assert len(extract_words(chars, x_tolerance=50)) == 1
    with pytest.raises(ValueError, match="x_min=5 must be less than x_max=5"):
        Char(x_min=5, y_min=0, x_max=5, y_max=1, text="a")
