import csv
import json
import shutil
import zipfile
from pathlib import Path

import pytest

INVOICE = Path(__file__).parents[2] / "examples/pages/invoice.pdf"



@pytest.fixture
def papers(tool):
    """Two readable invoices, with the cloud's answers beside them, and a file that is none."""
    folder = tool.folder / "papers"
    (folder / "more").mkdir(parents=True)
    for file in folder / "a.pdf", folder / "more/b.PDF":
        shutil.copy(INVOICE, file)
        answer = {"size_unit": "inch", "page_size": [], "invoice_data": None}
        file.with_name(f"{file.stem}_v2.json").write_text(json.dumps(answer))
    (folder / "broken.pdf").write_text("no PDF")
    tool.environment["TARVIK__BUSINESS_REGISTER"] = "http://localhost:1"
    return folder


def rows(folder, name="reader_export.csv"):
    (run,) = folder.iterdir()
    with open(run / name, newline="") as file:
        return [*csv.DictReader(file)]


def test_reads_folders_of_invoices(tool, papers):
    (tool.folder / "out").mkdir()
    told = tool("reader", "extract", "-i", papers, "-o", "out")
    assert "Found 3 pdf-files" in told and "Error parsing file 'broken.pdf'" in told
    found = rows(tool.folder / "out")
    assert [(row["file_name"], row["is_digital"]) for row in found] == [("a.pdf", "True"), ("b.PDF", "True")]
    assert found[0]["vendor_tax_id"] == "ATU12345678" and len(found[0]) > 45

    shutil.rmtree(tool.folder / "out")
    (tool.folder / "out").mkdir()
    (tool.folder / "reader.yaml").write_text("export_value: [iban, vat_rate]")
    tool("reader", "extract", "-i", papers, "-o", "out", "-c", "reader.yaml")
    assert {*rows(tool.folder / "out")[0]} == {"", "file_name", "is_digital", "iban"}

    assert "There cannot be multiple files with the same name" in tool(
        "reader", "extract", "-i", papers, "-i", papers / "more", "-o", "out", status=1)
    (tool.folder / "reader.yaml").write_text("export_value: [ibn]")
    assert "Invalid column name in export_value configuration" in tool(
        "reader", "extract", "-i", papers, "-o", "out", "-c", "reader.yaml", status=1)


def test_prints_one_invoice(tool, papers):
    told = tool("reader", "read", "-i", papers / "a.pdf")
    assert f"{'file_name':>34}: a.pdf" in told
    assert "could not be read" in tool("reader", "read", "-i", papers / "broken.pdf", status=1)


TRUTH = """file_name,is_digital,invoice_number,primary_total_amount,due_date,iban
a.pdf,True,007,100.00,2026-12-31,
b.pdf,False,8,5.5,2026-12-30,CZ1
c.pdf,True,9,1,,
"""
EXPORT = """,file_name,is_digital,invoice_number,primary_total_amount,due_date,iban,language
0,a.pdf,True,007,100,2026-12-31,,cs
1,b.pdf,False,8 ,5.5,2026-12-30,CZ1,cs
2,d.pdf,True,1,1,,,cs
"""


def test_measures_how_much_was_read_right(tool):
    for name, text in {"truth.csv": TRUTH, "export.csv": EXPORT,
                       "reader.yaml": "required_column: [invoice_number, iban]"}.items():
        (tool.folder / name).write_text(text)
    (tool.folder / "out").mkdir()
    stats = ["reader", "stats", "-i", "export.csv", "-gt", "truth.csv", "-o", "out"]
    told = tool(*stats, "-c", "reader.yaml")
    assert " 50.00% - [R] INVOICE_NUMBER" in told and "100.00% -     DUE_DATE" in told
    assert "[  1/  2] valid pdf-files" in told and "Unmerged files from ground-truth: c.pdf" in told
    (run,) = (tool.folder / "out").iterdir()
    metrics = json.loads((run / "metrics.json").read_text())
    assert metrics["accuracy_column"]["invoice_number"] == {"valid": 1, "total": 2, "percentage": 50.0}
    assert metrics["accuracy_column"]["primary_total_amount"]["valid"] == 2
    assert metrics["accuracy_pdf"]["valid"] == 1 and metrics["accuracy_pdf_contain"]["valid"] == 0
    difference = [line.split(",") for line in (run / "data_diff.csv").read_text().splitlines()]
    column = difference[0].index("invoice_number")
    assert [line[column:column + 2] for line in difference[1:]] == [["truth", "reader"], ["", ""], ["", ""], ["8", "8 "]]

    (tool.folder / "reader.yaml").write_text("required_column: [vendor_name]")
    assert "missing required columns - vendor_name" in tool(*stats, "-c", "reader.yaml", status=1)
    (tool.folder / "reader.yaml").write_text("required_column: iban")
    told = tool(*stats, "-c", "reader.yaml", status=1)
    assert "'required_column' in 'reader.yaml' must be a list, such as [iban]." in told
    (tool.folder / "truth.csv").write_bytes(b"file_name,vendor_name\na.pdf,M\xfcller\n")
    assert "'truth.csv' is not saved in the encoding utf-8. Save it in that one" in tool(*stats, status=1)
    (tool.folder / "truth.csv").write_text("file_name\n")
    assert "contains zero records" in tool(*stats, status=1)


def test_reads_only_documents_whose_truth_is_known(tool, papers):
    (tool.folder / "truth.csv").write_text("file_name,is_digital\na.pdf,True\n")
    (tool.folder / "out").mkdir()
    with zipfile.ZipFile(tool.folder / "papers.zip", "w") as archive:
        for file in papers.rglob("*.*"):
            archive.write(file, f"../{file.name}")
    told = tool("reader", "stats", "-i", "papers.zip", "-gt", "truth.csv", "-o", "out")
    assert "Found 3 PDF files and 2 JSON files" in told and "From 3 pdf-files, 1 were found" in told
    assert "100.00% -     IS_DIGITAL" in told and not list(tool.folder.parent.glob("*.pdf"))
