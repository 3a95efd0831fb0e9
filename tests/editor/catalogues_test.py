"""Fails when the editor shows a text that has no German or Czech translation, when a translation loses a field, a tag or a
line break of its source, or when somebody names an icon that is not there."""
import ast
import collections
import pathlib
import re
import sys
import xml.etree.ElementTree as xml

ROOT = pathlib.Path(__file__).parents[2]
RESOURCES = ROOT / "resources" / "editor"
LITERALS = r'((?:\s*"(?:[^"\\]|\\.)*")+)'


def catalogue(file):
    return {(context.findtext("name"), message.findtext("source")): message.findtext("translation")
            for context in xml.parse(file).iter("context") for message in context.iter("message")}


def texts_of_forms():
    for file in RESOURCES.glob("forms/*.ui"):
        form = xml.parse(file)
        for text in form.iter("string"):
            if text.text and text.get("notr") != "true":
                yield file, (form.findtext("class"), text.text)


def texts_of_code():
    for file in (ROOT / "src" / "editor").rglob("*.cpp"):
        for call in re.findall(rf"\bT\({LITERALS},{LITERALS}\s*\)", file.read_text()):
            yield file, tuple(ast.literal_eval(f"({literals})") for literals in call)


def what_must_stay(text):
    return collections.Counter(re.findall(r"\{.*?\}|<.*?>|\n|^ | $", text))


def main():
    mistakes = []
    for language in ("de", "cs"):
        translations = catalogue(RESOURCES / "i18n" / f"app_{language}.ts")
        for (context, source), translation in translations.items():
            if not translation or what_must_stay(source) != what_must_stay(translation):
                mistakes.append(f"{language}: {context}: {source!r} and {translation!r} do not fit")
        for file, key in [*texts_of_forms(), *texts_of_code()]:
            if key not in translations:
                mistakes.append(f"{language}: {file.relative_to(ROOT)}: no translation of {key}")
    for file in [*RESOURCES.glob("forms/*.ui"), *(ROOT / "src" / "editor").rglob("*.*")]:
        for path in re.findall(r":/((?:icons|fonts|logos)/[\w.-]+)", file.read_text()):
            if not (RESOURCES / path).is_file():
                mistakes.append(f"{file.relative_to(ROOT)} names {path}, which is not there")
    sys.exit("\n".join(mistakes) or 0)


main()
