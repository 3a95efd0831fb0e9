"""Prints the C++ table of the ASCII forms of U+0080 to U+FFFF. It comes from the transliterator of ICU (its
program uconv) and from the signs below, which ICU leaves as they are; whatever is still not ASCII disappears."""

import subprocess
import unicodedata

SIGNS = {
    "€": "EUR", "£": "GBP", "¥": "JPY", "¢": "c", "₽": "RUB", "₴": "UAH", "₺": "TRY", "₹": "INR", "₩": "KRW",
    "₪": "ILS", "₫": "VND", "₿": "BTC",
    "°": "deg", "§": "SS", "¶": "P", "µ": "u", "¦": "|", "´": "'", "·": "*", "•": "*",
    "≤": "<=", "≥": ">=", "≠": "!=", "≈": "~", "∞": "inf", "Ə": "E", "ə": "e",
}


def transliterated(texts):
    run = subprocess.run(["uconv", "-f", "utf-8", "-t", "utf-8", "-x", "::Any-Latin; ::Latin-ASCII;"],
                         input="\n".join(texts).encode(), stdout=subprocess.PIPE, check=True)
    lines = run.stdout.decode().split("\n")
    assert len(lines) == len(texts)
    return lines


def ascii_forms():
    forms = {chr(code): " " for code in range(0x80, 0x10000) if chr(code).isspace()}
    others = [chr(code) for code in range(0x80, 0x10000) if not 0xD800 <= code <= 0xDFFF and chr(code) not in forms]
    # The second round takes apart what the first one left: circled digits, squared units, the trade mark.
    rest = [unicodedata.normalize("NFKD", text) for text in transliterated(others)]
    for character, text in zip(others, transliterated(rest)):
        forms[character] = "".join(c for c in text if c.isascii())
    return forms | SIGNS


def main():
    forms = ascii_forms()
    pool = ""  # every form once, ended by NUL; a form may be the end of a longer one
    for form in sorted(set(forms.values()), key=lambda form: (-len(form), form)):
        if form + "\0" not in pool:
            pool += form + "\0"
    places = {form: pool.index(form + "\0") for form in set(forms.values())}
    assert len(pool) < 0x10000

    print('#include "tarvik/text/transliteration_table.h"\n\nnamespace tarvik {\n')
    print("const char ASCII_FORMS[] =")
    for start in range(0, len(pool), 100):
        print('"' + "".join(r"\000" if c == "\0" else "\\" + c if c in '"\\?' else c for c in pool[start:start + 100]) + '"')
    print(";\n\nconst std::uint16_t ASCII_FORM_PLACES[0x10000 - 0x80] = {")
    for start in range(0x80, 0x10000, 32):
        print(",".join(str(places[forms.get(chr(code), "")]) for code in range(start, start + 32)) + ",")
    print("};\n\n}")


main()
