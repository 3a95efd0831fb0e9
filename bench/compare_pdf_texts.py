#!/usr/bin/env python3
"""Compares the words of PDF files with those that poppler's pdftotext finds: a line for each file, with how many words
have the same text, and how many of those the same place, to a pixel.

    PYTHONPATH=build/python bench/compare_pdf_texts.py [--show 20] /usr/share/doc/*/*.pdf

What remains are other readings of the same page: logos set from shifted letters, words with a sign of another font in
them, slanted letters (their slant counts here), signs that one of the two cannot name, texts that are cut off, and
letters that lie almost, but not quite, as far apart as words."""

import argparse
import html
import re
import subprocess
import unicodedata
from collections import defaultdict

from tarvik.actions.documents.pdf.extract.miner import SinkCharFallbackStrategy, extract_text

DPI = 200
ROW = 40  # pixels: words are looked up by their height on the page
WORD = re.compile(r'<word xMin="([-\d.]+)" yMin="([-\d.]+)" xMax="([-\d.]+)" yMax="([-\d.]+)">(.*)</word>')


def words_of_poppler(path):
    """(left, top, right, bottom, text) for each page."""
    pages = []
    answer = subprocess.run(["pdftotext", "-bbox", path, "-"], capture_output=True, check=True)
    for line in answer.stdout.decode(errors="replace").split("\n"):
        if "<page " in line:
            pages.append([])
        elif word := WORD.search(line):
            pages[-1].append((*(float(side) * DPI / 72 for side in word.groups()[:4]), html.unescape(word[5])))
    return pages


def plain(text):
    return re.sub("[_\ufffd]", "", unicodedata.normalize("NFKC", text))  # lines to write on are no words here


def compare(path):
    """(words, same texts, same places, what differs)"""
    own = extract_text(path, DPI, strategy=SinkCharFallbackStrategy("\ufffd")).page_boxes
    count = texts = places = 0
    differences = []
    for page, theirs in enumerate(words_of_poppler(path)):
        rows = defaultdict(list)
        for word in own[page]:
            rows[(word.y_min + word.y_max) // 2 // ROW].append(word)
        for left, top, right, bottom, text in theirs:
            if not plain(text):
                continue
            count += 1
            inside = [word for row in range(int(top) // ROW, int(bottom) // ROW + 1) for word in rows[row]
                      if left - 1 <= (word.x_min + word.x_max) / 2 <= right + 1
                      and top <= (word.y_min + word.y_max) / 2 <= bottom]
            inside.sort(key=lambda word: word.x_min)
            found = "".join(word.text for word in inside)
            if plain(found) != plain(text):
                differences.append(f"page {page + 1}: {text!r} is {found!r}")
                continue
            texts += 1
            distance = max(abs(min(word.x_min for word in inside) - left), abs(max(word.x_max for word in inside) - right),
                           abs(min(word.y_min for word in inside) - top), abs(max(word.y_max for word in inside) - bottom))
            if distance <= 1.01 or "_" in text:
                places += 1
            else:
                differences.append(f"page {page + 1}: {text!r} lies {distance:.1f} pixels away")
    return count, texts, places, differences


def main():
    parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    parser.add_argument("--show", type=int, default=0, help="how many differences of each file to print")
    parser.add_argument("files", nargs="+")
    options = parser.parse_args()
    for path in options.files:
        try:
            count, texts, places, differences = compare(path)
        except Exception as error:
            print(f"{path}: {type(error).__name__}: {error}")
            continue
        print(f"{count:8} words, {texts / max(count, 1):7.2%} the same, {places / max(texts, 1):7.2%} in the same place: {path}")
        print("".join(f"    {difference}\n" for difference in differences[:options.show]), end="")


if __name__ == "__main__":
    main()
