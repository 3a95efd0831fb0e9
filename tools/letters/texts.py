"""Texts as screens show them: messages of programs, numbers, codes, single letters."""
import functools
import gettext
import os
import pathlib
import random
import re
import unicodedata

DATA_FOLDERS = list(map(pathlib.Path, os.environ.get("XDG_DATA_DIRS", "/usr/share").split(":")))
LETTERS = (pathlib.Path(__file__).parents[2] / "resources/letters/letters.txt").read_text()
NOTHING, SPACE, FIRST_LETTER = 0, 1, 2
KINDS = {letter: FIRST_LETTER + i for i, letter in enumerate(LETTERS)} | {" ": SPACE}
LOOK_THE_SAME = {"–": "-", "−": "-", "‐": "-", "‑": "-", "×": "x", "…": ".", "●": "•", "∙": "·", "⋅": "·", "ʼ": "’", "′": "'",
                 "″": '"', "⁄": "/", "º": "°"}
KINDS |= {one: KINDS[other] for one, other in LOOK_THE_SAME.items()}
KINDS["✓"] = NOTHING  # a tick is an icon
CAPITALS, SMALL, DIGITS, SIGNS = LETTERS[:26], LETTERS[26:52], LETTERS[52:62], LETTERS[62:94]
RARE = "ďťňóúůýěĎŤŇÚŮÓČŘŠŽÝÁÉÍÄÖÜßäöüłñçåæøqQxXjJK&%"


def plain(message):
    """A message as it is shown: without tags, marks of access keys and placeholders."""
    message = re.sub(r"<[^>]*>", " ", message)
    message = re.sub(r"[&_](\w)", r"\1", message)
    message = re.sub(r"%[-#0-9.$l]*[a-zA-Z]", lambda _: random.choice([str(random.randint(0, 9999)), "Anna", "x.txt"]), message)
    return " ".join(message.split())


@functools.cache
def messages():
    """What the programs of this machine say, by language."""
    found = {"en": set(), "de": set(), "cs": set()}
    for language in "de", "cs":
        for path in (path for folder in DATA_FOLDERS for path in folder.glob(f"locale/{language}/LC_MESSAGES/*.mo")):
            try:
                catalogue = gettext.GNUTranslations(path.open("rb"))._catalog
            except (OSError, ValueError, IndexError):
                continue
            for key, translation in catalogue.items():
                original = (key[0] if isinstance(key, tuple) else key).split("\x04")[-1]
                for text, spoken in (original, "en"), (translation, language):
                    found[spoken].update(line for line in map(plain, text.split("\n")) if 0 < len(line) <= 400)
    return {language: sorted(texts) for language, texts in found.items()}


@functools.cache
def words_with_rare_letters():
    words = {word for texts in messages().values() for text in texts for word in text.split() if len(word) < 16}
    words |= {word.upper() for word in words}
    return [found for letter in RARE if (found := sorted(word for word in words if letter in word))]


def one_of(*weighted):
    """Calls one of the functions, each behind its weight."""
    return random.choices(weighted[1::2], weighted[::2])[0]()


def number():
    whole, digits = random.randint(0, 10 ** random.randint(1, 7)), random.randint
    return one_of(
        30, lambda: str(whole),
        25, lambda: f"{whole / random.choice([10, 100, 1000]):{random.choice(['', ','])}.{random.choice([1, 2, 2, 3])}f}",
        10, lambda: f"{whole / 100:,.2f}".replace(",", " ").replace(".", ","),
        7, lambda: f"{whole / 100:,.2f}".translate(str.maketrans(",.", ".,")),
        6, lambda: random.choice([".", ". "]).join(map(str, (digits(1, 28), digits(1, 12), digits(1990, 2030)))),
        6, lambda: random.choice("-/").join((str(digits(1990, 2030)), f"{digits(1, 12):02}", f"{digits(1, 28):02}")),
        6, lambda: f"{digits(0, 23)}:{digits(0, 59):02}" + random.choice(["", "", f":{digits(0, 59):02}", " AM", " PM"]),
        5, lambda: ".".join(str(digits(0, 255)) for _ in range(4)),
        5, lambda: ".".join(str(digits(0, 99)) for _ in range(3)))


UNITS = ["%", " %", "g", " g", " kg", "px", " MB", " KB", " kB", " GB", " GiB", " KiB", " ms", " s", "h", " min", " m", " cm", "°",
         " °C", "x", " ks", " pt", "em", "k", "M", "K", "d", " €", " Kč", " USD", " EUR", " B", " KiB/s", " Hz"]
BEFORE = ["$", "€", "£", "-", "+", "#", "~", "(", "<", ">", "± ", "v", "No. ", "€ ", "$ ", "−", "–", "Q", "A", "B", "S", "T"]
BETWEEN = [" - ", "–", " / ", "/", " x ", " × ", " of ", " von ", " z ", ", ", "; ", " + ", "*", " = ", ": "]


def figures():
    return one_of(
        40, number,
        20, lambda: number() + random.choice(UNITS),
        15, lambda: random.choice(BEFORE) + number(),
        10, lambda: number() + random.choice(BETWEEN) + number(),
        8, lambda: "".join(random.choices(CAPITALS, k=random.randint(1, 3))) + random.choice(["", "-", " ", "/"]) + number(),
        4, lambda: "•••• " + str(random.randint(1000, 9999)),
        3, lambda: " ".join(number() for _ in range(3)))


SNIPPETS = ["su -l", "ls -la", "if (a < b) {", "}", "x[i] = 0;", "Ctrl+", "Alt+F4", "Ctrl+Shift+S", '<div class="a">', "<br>", "$HOME",
            "a != b", "#include <stdio.h>", "--help", "return 0;", "//", "/* */", "C:\\Windows\\System32", "F1", "⌘K", "⌘ C", "••••••••"]


def code():
    words = [re.sub(r"\W", "", random.choice(messages()["en"]).split()[0]).lower() for _ in range(random.randint(2, 4))]
    return one_of(
        30, lambda: "".join(random.choices("0123456789abcdef", k=random.choice([6, 8, 12, 16, 32]))),
        20, lambda: "".join(random.choices(LETTERS[:94], k=random.randint(1, 20))),
        10, lambda: f"{words[0]}@{words[1]}.{random.choice(['com', 'org', 'de', 'cz', 'net', 'io'])}",
        10, lambda: f"{random.choice(['https://', 'www.', ''])}{words[0]}.{random.choice(['com', 'org', 'de'])}/{words[1]}",
        10, lambda: "/" + "/".join(words) + random.choice(["", "/", ".txt", ".html", ".py"]),
        10, lambda: random.choice(["_", "-", ".", "::"]).join(words),
        10, lambda: random.choice(SNIPPETS))


def single_letter():
    return random.choice(one_of(35, lambda: DIGITS, 35, lambda: CAPITALS, 8, lambda: SMALL, 22, lambda: SIGNS + "×××·•›‹»«→←—€"))


JOINTS = [" ", ": ", " (", " · ", " - ", " – ", " — ", " | ", " • ", " / ", " › ", " » ", ", ", " → ", ' "', " “"]
OPENINGS = ['"', "(", "[", "‹ ", "« ", "• ", "- ", "* ", "· ", "“", "„", "'", "+ ", "← ", "✓ ", "× ", "© "]
ENDINGS = ['"', ")", "]", " ›", " »", "...", "…", ":", "!", "?", "”", "“", "'", " *", " →", " +", " ×", " (1)", " >"]


ABBREVIATIONS = """AI AI AI AI API CI CLI CPU DPI GUI I ID II III IMEI IO IP IPTV IQ IRC ISBN ISO IT IV LDAP MIDI PIN RAL RFID SIM SLA SQL UI URL
VI VIP VPN WIFI XII XL XML""".split()


def with_abbreviation(text):
    words = text.split()
    words.insert(random.randint(0, len(words)), random.choice(ABBREVIATIONS))
    return " ".join(words)


def message():
    language = random.choice(["en", "en", "de", "cs"])
    words = random.choice(messages()[language]).split()
    if len(words) > 10 or random.random() < 0.4:
        begin = random.randrange(len(words))
        words = words[begin:begin + random.randint(1, 4 if random.random() < 0.6 else 10)]
    text = " ".join(words)
    return one_of(
        70, lambda: text,
        8, text.upper,
        4, text.title,
        4, lambda: with_abbreviation(text),
        3, text.lower,
        7, lambda: text + random.choice(JOINTS) + random.choice([figures(), random.choice(messages()[language])[:20].strip()]),
        4, lambda: random.choice(OPENINGS) + text,
        4, lambda: text + random.choice(ENDINGS))


def random_text():
    """A text all of whose letters are known."""
    while True:
        text = unicodedata.normalize("NFC", one_of(
            14, figures,
            6, code,
            6, single_letter,
            4, lambda: "".join(random.choices(CAPITALS if random.random() < 0.7 else LETTERS[:62], k=random.randint(2, 3))),
            8, lambda: " ".join(random.choice(random.choice(words_with_rare_letters())) for _ in range(random.randint(1, 3))),
            64, message))
        if text.strip() and all(letter in KINDS for letter in text):
            return " ".join(text.split())
