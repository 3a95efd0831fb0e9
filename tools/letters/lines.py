"""Draws texts as screens show them, and tells where each letter stands."""
import functools
import math
import pathlib
import random
import re
import subprocess

import cairo
import gi
import numpy
from fontTools.ttLib import TTFont
from PIL import Image, ImageDraw, ImageFont

gi.require_version("Pango", "1.0")
gi.require_version("PangoCairo", "1.0")
from gi.repository import Pango, PangoCairo  # noqa: E402

from texts import DATA_FOLDERS, KINDS, NOTHING, SPACE, random_text  # noqa: E402

HEIGHT, GREATEST_LINE = 24, 22  # as the recognition server has them
WIDTH = 256
FAINT = 4  # of 255

COMMON = ["DejaVu Sans", "Liberation Sans"] * 12 + [
    "Roboto", "Open Sans", "Noto Sans", "Cantarell", "Inter", "Lato", "Source Sans 3", "Arimo", "Carlito", "PT Sans", "Poppins", "Nunito",
    "DejaVu Sans Mono", "Liberation Mono", "Liberation Serif", "Liberation Serif", "Noto Sans Mono", "Tahoma"]
NO_TEXT_FONTS = ("Symbol", "Math", "Emoji", "Icon", "Awesome", "Initials", "caps", "Z003", "D050", "Keyboard", "Breip", "Fixed", "MS Sans",
                 "System", "Small Fonts", "Looped", "Music", "Tamil", "10", "Urdu", "Nushu")
# Fonts without shades, at the sizes that they have: desktops that are controlled from afar still show them.
PIXEL_FONTS = [("MS Sans Serif", 13)] * 4 + [("MS Sans Serif", 16), ("MS Sans Serif", 20), ("Small Fonts", 11), ("System", 16),
                                             ("Fixedsys", 15)]
LIKE_LETTERS = """0 1 2 3 4 5 6 7 8 9 alpha ampersand angle apple arrow asterisk at bluetooth bold brightness bullet caret chevron circle close
code copyright cross currency cursor dash decimal division dots drag ellipsis equal eur euro exclam facebook font format gbp google greater h h1
h2 h3 h4 h5 h6 hash hashtag heading help hospital http infinity info italic keyboard lambda language less letter linkedin marker math menu minus
moon multiplication null number numeric omega parking pause percent pi pilcrow pinterest play plus point pound power question quora quote record
rectangle regex registered roman ruby sigma skype slash sort square stop strike subscript superscript tab text tilde times trademark twitter type
typography underline unfold usd variable vector vimeo vk wave x yahoo yen""".split()
DROP_DOWN = "menu-down", "chevron-down", "menu-up", "chevron-up", "caret-down", "caret-up"


def known_to_fontconfig(*query):
    return subprocess.run(["fc-list", *query], capture_output=True, text=True, check=True).stdout.splitlines()


@functools.cache
def families():
    found = {line.split(",")[0].replace("\\", "") for line in known_to_fontconfig(":lang=en", "family")}
    return sorted(family for family in found if not any(part in family for part in NO_TEXT_FONTS))


@functools.cache
def icons():
    """Font and glyph of those that look like no letter, and of the small arrows of lists."""
    others, arrows = [], []
    for line in known_to_fontconfig(":charset=f101-f108", "family", "file"):
        path, family = line.replace("\\", "").split(": ", 1)
        if not path.endswith(".ttf"):
            continue
        for code, name in TTFont(path).getBestCmap().items():
            name = name.lower().replace("_", "-")
            if name in DROP_DOWN:
                arrows.append((family, chr(code)))
            elif code >= 0xE000 and not name.startswith("uni") and not set(name.split("-")) & set(LIKE_LETTERS):
                others.append((family, chr(code)))
    return others, arrows


@functools.cache
def pictures():
    """Small coloured icons that look like no letter."""
    files = [path for folder in DATA_FOLDERS for path in (folder / "icons").rglob("*.png")]
    return [path for path in files if path.is_file() and not set(re.split(r"[-_.]", path.stem.lower())) & set(LIKE_LETTERS)
            and any(part in ("16x16", "22x22", "24x24", "32x32") for part in path.parts)]


def place_letter(places, letter, left, width):
    """Adds the middle and the kind of a letter. Several blanks are one."""
    if letter == " " and places and places[-1][1] == SPACE:
        places[-1] = ((places[-1][0] + left + width / 2) / 2, SPACE)
    elif letter == "…":
        places += [(left + width * part, KINDS["."]) for part in (1 / 6, 1 / 2, 5 / 6)]
    else:
        places.append((left + width / 2, KINDS[letter]))


def cropped(drawn, places):
    """What is drawn without the bare ground around it; nothing if there is no ink."""
    rows, columns = numpy.flatnonzero((drawn > FAINT).any(axis=1)), numpy.flatnonzero((drawn > FAINT).any(axis=0))
    if not len(rows):
        return None
    return drawn[rows[0]:rows[-1] + 1, columns[0]:columns[-1] + 1], [(middle - columns[0], kind) for middle, kind in places]


class Style:
    """A font at one size, drawn in one way, for some texts."""

    LEFT, TOP, SPACE_BESIDE = 40, 20, 12

    def __init__(self):
        self.family = random.choice(COMMON if random.random() < 0.7 else families())
        low, high = random.choices([(9, 12), (11.5, 16.5), (16, 22), (20, 44)], [15, 57, 18, 10])[0]
        size = random.uniform(low, high)
        self.size = round(size) if random.random() < 0.6 else size
        self.surface = cairo.ImageSurface(cairo.FORMAT_RGB24, 900, 110)
        self.context = cairo.Context(self.surface)
        self.pango = PangoCairo.create_context(self.context)
        exact = random.random() < 0.5  # letters may stand between two pixels
        self.coloured = random.random() < 0.25  # edges
        PangoCairo.context_set_font_options(self.pango, self.options(exact))
        PangoCairo.context_set_resolution(self.pango, 72)
        self.pango.set_round_glyph_positions(not exact)
        self.font = self.described(self.family, self.size)
        self.font.set_weight(random.choice([400] * 6 + [300, 500, 600, 700, 700, 700]))
        if random.random() < 0.05:
            self.font.set_style(Pango.Style.ITALIC)
        self.spacing = random.choice([0] * 12 + [0.3, 0.5, 1, -0.2])
        self.channels = numpy.array([random.random() + 0.1 for _ in range(3)] if random.random() < 0.4 else [1, 1, 1], numpy.float32)
        self.gamma = random.choice([1, 1, random.uniform(0.65, 1.5)])

    def options(self, exact):
        options = cairo.FontOptions()
        jagged = random.random() < 0.06
        options.set_antialias(cairo.ANTIALIAS_NONE if jagged else cairo.ANTIALIAS_SUBPIXEL if self.coloured else cairo.ANTIALIAS_GRAY)
        options.set_hint_style(cairo.HINT_STYLE_FULL if jagged else random.choice(
            [cairo.HINT_STYLE_NONE, cairo.HINT_STYLE_SLIGHT, cairo.HINT_STYLE_SLIGHT, cairo.HINT_STYLE_MEDIUM, cairo.HINT_STYLE_FULL]))
        options.set_hint_metrics(cairo.HINT_METRICS_OFF if exact else cairo.HINT_METRICS_ON)
        return options

    @staticmethod
    def described(family, size):
        font = Pango.FontDescription(family)
        font.set_absolute_size(size * Pango.SCALE)
        return font

    def layout(self, text, font):
        layout = Pango.Layout(self.pango)
        layout.set_font_description(font)
        layout.set_text(text, -1)
        return layout

    def paint(self, layout, x, y):
        self.context.move_to(x, y)
        PangoCairo.show_layout(self.context, layout)

    def set_attributes(self, layout, text):
        """Space between the letters, and a part in another size or weight, as a number with its unit."""
        attributes = Pango.AttrList()
        spacing = random.uniform(0.3, 2) if text.isupper() and random.random() < 0.4 else self.spacing
        attributes.insert(Pango.attr_letter_spacing_new(int(spacing * Pango.SCALE)))
        if " " in text and random.random() < 0.12:
            part = random.choice([Pango.attr_size_new_absolute(int(self.size * random.uniform(0.55, 0.85) * Pango.SCALE)),
                                  Pango.attr_weight_new(400), Pango.attr_weight_new(700)])
            middle = len(text[:random.choice([i for i, letter in enumerate(text) if letter == " "]) + 1].encode())
            part.start_index, part.end_index = random.choice([(0, middle), (middle, 0xFFFFFFFF)])
            attributes.insert(part)
        layout.set_attributes(attributes)

    def draw(self, text):
        """A picture, 255 where there is ink, with the column and kind of each letter."""
        if random.random() < 0.04:
            text = text.replace(" ", " " * random.randint(2, 4))
        context, x, y = self.context, self.LEFT + random.choice([0, random.random()]), self.TOP
        context.set_source_rgb(1, 1, 1)
        context.paint()
        context.set_source_rgb(0, 0, 0)
        layout = self.layout(text, self.font)
        self.set_attributes(layout, text)
        width, height = (side / Pango.SCALE for side in layout.get_size())
        if x + width > 850:
            return None
        self.paint(layout, x, y)
        places, index = [], 0
        for letter in text:
            box = layout.index_to_pos(index)
            index += len(letter.encode())
            place_letter(places, letter, x + box.x / Pango.SCALE, box.width / Pango.SCALE)

        ends = x, x + width
        if random.random() < 0.15:
            ends = self.draw_beside(ends, y + height / 2, height)
        drawn, left = self.ink(*ends)
        if random.random() < 0.1:
            baseline = y + layout.get_baseline() / Pango.SCALE
            self.underline(drawn, baseline, x - left, x + width - left)
        return self.finished(drawn, [(middle - left, kind) for middle, kind in places])

    def draw_alone(self):
        """An icon or an empty box."""
        self.context.set_source_rgb(1, 1, 1)
        self.context.paint()
        self.context.set_source_rgb(0, 0, 0)
        draw = random.choice([self.draw_icon, self.draw_picture, self.draw_picture, self.draw_box])
        right = draw(self.LEFT, 50, random.uniform(12, 26))
        return self.finished(self.ink(self.LEFT, right)[0], [])

    def draw_beside(self, ends, middle, height):
        """What may stand beside a text without being a part of it. Gives the new ends."""
        left, right = ends
        gap, size = self.size * random.uniform(0.2, 0.9), self.size * random.uniform(0.8, 1.4)
        kind = random.choices([self.draw_icon, self.draw_picture, self.draw_box, self.draw_bar, self.draw_arrow], [30, 30, 15, 12, 13])[0]
        if kind != self.draw_arrow and random.random() < 0.7:
            left = round(left - gap - size)
            kind(left, middle, size if kind != self.draw_bar else height)
        else:
            right = kind(round(right + gap), middle, size if kind != self.draw_bar else height)
        return left, right

    def draw_icon(self, left, middle, size, among=0):
        family, glyph = random.choice(icons()[among])
        layout = self.layout(glyph, self.described(family, size))
        width, height = (side / Pango.SCALE for side in layout.get_size())
        self.paint(layout, left, middle - height / 2 + random.uniform(-1, 1))
        return left + width

    def draw_picture(self, left, middle, size):
        if not pictures():  # on a machine without a desktop
            return self.draw_icon(left, middle, size)
        picture = cairo.ImageSurface.create_from_png(str(random.choice(pictures())))
        fits = 0.6 * size < picture.get_width() <= size
        scale = 1 if fits else size / picture.get_width()
        self.context.save()
        self.context.translate(left, round(middle - scale * picture.get_height() / 2))
        self.context.scale(scale, scale)
        self.context.set_operator(random.choice([cairo.OPERATOR_OVER, cairo.OPERATOR_DIFFERENCE]))  # on a white or a black ground
        self.context.set_source_surface(picture)
        self.context.paint()
        self.context.restore()
        return left + scale * picture.get_width()

    def draw_arrow(self, left, middle, size):
        """Behind what drops down a list."""
        return self.draw_icon(left, middle, size, among=1)

    def draw_bar(self, left, middle, height):
        """The side of a frame."""
        width, height = random.choice([1, 1, 2]), height * random.uniform(1, 1.5)
        self.context.rectangle(left, middle - height / 2, width, height)
        self.context.fill()
        return left + width

    def draw_box(self, left, middle, size):
        """A check box or a radio button."""
        context, side, top = self.context, round(size), round(middle - size / 2)
        context.new_path()
        context.set_line_width(random.choice([1, 1, 2]))
        if random.random() < 0.5:
            context.rectangle(left + 0.5, top + 0.5, side, side)
        else:
            context.arc(left + side / 2 + 0.5, top + side / 2 + 0.5, side / 2, 0, 2 * math.pi)
        state = random.choice(["full", "dot", "tick", "empty", "empty"])
        context.fill() if state == "full" else context.stroke()
        if state == "dot":
            context.arc(left + side / 2 + 0.5, top + side / 2 + 0.5, side / 4, 0, 2 * math.pi)
            context.fill()
        elif state == "tick":
            context.move_to(left + side * 0.25, top + side * 0.5)
            context.line_to(left + side * 0.45, top + side * 0.7)
            context.line_to(left + side * 0.8, top + side * 0.3)
            context.stroke()
        return left + side + 1

    def ink(self, left, right):
        """How much each pixel between the columns differs from the ground, and the first column."""
        left = max(0, int(left) - self.SPACE_BESIDE)
        self.surface.flush()
        pixels = numpy.frombuffer(self.surface.get_data(), numpy.uint8).reshape(110, -1, 4)[:, left:int(right) + self.SPACE_BESIDE, :3]
        return (255 - pixels.astype(numpy.float32)) @ (self.channels / self.channels.sum()), left

    def underline(self, drawn, baseline, left, right):
        """Browsers leave gaps around the letters that reach below the line."""
        thickness, gap = max(1, round(self.size / 16)), random.choice([0, 0, 1, 2, 2])
        top = round(baseline + self.size * random.uniform(0.06, 0.14))
        columns = numpy.arange(drawn.shape[1])
        inside = (columns >= left) & (columns < right)
        if gap:
            inked = (drawn[top - 1:top + thickness + 1] > 30).any(axis=0)
            inside &= numpy.convolve(inked, numpy.ones(2 * gap + 1), "same") == 0
        drawn[top:top + thickness, inside] = 255

    def finished(self, drawn, places):
        """At the height and strength that the recognition server gives a line."""
        found = cropped(drawn, places)
        if not found:
            return None
        drawn, places = found
        drawn = 255 * (drawn / drawn.max()) ** self.gamma
        blanks = [middle for middle, kind in places if kind == SPACE]
        if blanks and random.random() < 0.08:  # a part of the line is paler
            middle = int(random.choice(blanks))
            drawn[:, random.choice([slice(0, middle), slice(middle, None)])] *= random.uniform(0.4, 1)
        if random.random() < 0.06:  # on a gradient
            drawn = numpy.where(drawn > FAINT, drawn + numpy.linspace(*numpy.random.uniform(-40, 40, 2), len(drawn))[:, None], 0).clip(0, 255)
        if random.random() < 0.06:  # hardly another colour than the ground
            shades = random.randint(6, 30)
            drawn = numpy.round(drawn / 255 * shades) / shades * 255
        height, width = drawn.shape
        if height > GREATEST_LINE or random.random() < 0.04:
            scale = min(GREATEST_LINE, height * random.uniform(0.8, 1)) / height
            picture = Image.fromarray(drawn.astype(numpy.uint8))
            size = max(1, round(width * scale)), max(1, round(height * scale))
            drawn = numpy.asarray(picture.resize(size, Image.BOX if scale < 0.6 else Image.BILINEAR)).astype(numpy.float32)
            places = [(middle * scale, kind) for middle, kind in places]
        return drawn, places


@functools.cache
def pixel_fonts():
    """File and size of each."""
    known = (line.rsplit(": :pixelsize=", 1) for line in known_to_fontconfig(":scalable=false:lang=cs", "file", "pixelsize"))
    others = [(path, int(size)) for path, size in known if size.isdigit() and 9 <= int(size) <= GREATEST_LINE]
    files = {family: known_to_fontconfig(family, "file") for family, _ in PIXEL_FONTS}
    common = [(min(files[family]).rstrip(": "), size) for family, size in PIXEL_FONTS if files[family]]
    return common, others or common


class PixelStyle:
    """A font without shades."""

    def __init__(self):
        fonts = random.choice(pixel_fonts())
        self.font = ImageFont.truetype(*random.choice(fonts)) if fonts else None
        self.bold = random.random() < 0.25

    def draw(self, text):
        if not self.font:
            return None
        picture = Image.new("L", (int(self.font.getlength(text)) + 8 + len(text), 30))
        pen, x, places = ImageDraw.Draw(picture), 2, []
        for letter in text:
            width = self.font.getlength(letter) + self.bold
            for shift in range(1 + self.bold):
                pen.text((x + shift, 3), letter, font=self.font, fill=255)
            place_letter(places, letter, x, width)
            x += width
        found = cropped(numpy.asarray(picture).astype(numpy.float32), places)
        return found if found and found[0].shape[0] <= GREATEST_LINE else None

    draw_alone = staticmethod(lambda: None)


STYLES = []  # fonts take long to load, so each serves some texts


def any_style():
    if len(STYLES) < 24:
        STYLES.append([PixelStyle() if random.random() < 0.06 else Style(), random.randint(4, 30)])
    entry = random.choice(STYLES)
    entry[1] -= 1
    if entry[1] <= 0:
        STYLES.remove(entry)
    return entry[0]


def cut(drawn, places, room):
    """The part that fits, up to a gap between two letters."""
    if drawn.shape[1] <= room:
        return drawn, places
    gaps = [gap for gap in numpy.flatnonzero(drawn[:, :room].max(axis=0) < FAINT) if gap > room / 2]
    if not gaps:
        return None
    places = [place for place in places if place[0] < gaps[-1]]
    while places and places[-1][1] == SPACE:
        places.pop()
    return drawn[:, :gaps[-1]], places


def strip():
    """Some texts side by side, as the network reads them: the picture, and the column and kind of each letter."""
    picture, letters, x = numpy.zeros((HEIGHT, WIDTH), numpy.uint8), [], random.randint(2, 8)
    while x < WIDTH - 12:
        style = any_style()
        made = style.draw_alone() if random.random() < 0.07 else style.draw(random_text())
        made = made and cut(*made, WIDTH - x - 3)
        if not made:
            if x > WIDTH / 2:
                break
            continue
        drawn, places = made
        height, width = drawn.shape
        top = min(max(0, (HEIGHT - height) // 2 + random.choice([0, 0, 0, -1, 1])), HEIGHT - height)
        picture[top:top + height, x:x + width] = drawn
        letters += [(x + middle, kind) for middle, kind in places if kind != NOTHING]
        x += width + random.randint(24, 40)
    return picture, letters
