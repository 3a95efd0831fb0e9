"""Icons of all kinds of sets as the recognition server sees them: white on black, cut out, of any size."""
import pathlib
import random
import re

import cairo
import cv2
import gi
import numpy

gi.require_version("Rsvg", "2.0")
from gi.repository import Rsvg  # noqa: E402

SIDE = 32  # of a drawing as the network gets it
MARGIN = 2
DRAWN = 96
STYLES = set("""outline outlined fill filled line solid sharp bold light thin duotone round rounded regular o symbolic ltr variant
    8 10 12 16 20 24 28 32 48 64 96""".split())
CLASSES = b".ionicon { stroke: currentColor } .ionicon-fill-none { fill: none } .ionicon-stroke-width { stroke-width: 32px }"
PREFIXES = {"bx", "bxs", "bxl", "ic"}

# What icons of a category are called. "material-design:edit" holds for sets with that word in their path alone.
# The line "-" has those that belong to no category although their names say so, "?" those that look like one although their names don't.
NAMES = {name: line.split()[0] for line in (pathlib.Path(__file__).parent / "names.txt").read_text().splitlines() for name in line.split()[1:]}
CATEGORIES = sorted(set(NAMES.values()) - {"-", "?"})
SPECIAL_NAMES = [(name.split(":"), kind) for name, kind in NAMES.items() if ":" in name]
KNOWN_WORDS = {word for name, kind in NAMES.items() if kind != "?" for word in name.split(":")[-1].split("-") if len(word) > 1}


def plain_name(path):
    words = re.split("[-_]", path.stem.lower())
    while len(words) > 1 and words[-1] in STYLES:
        words.pop()
    while len(words) > 1 and words[0] in PREFIXES:
        words.pop(0)
    return "-".join(words)


def category(path):
    """0 for what has none, and nothing for what may look like one that has, such as a folder with a star."""
    name = plain_name(path)
    kind = next((kind for known, kind in SPECIAL_NAMES if known[0] in str(path) and known[1] == name), NAMES.get(name))
    if kind and kind != "?":
        return 0 if kind == "-" else 1 + CATEGORIES.index(kind)
    return None if kind or KNOWN_WORDS & set(name.split("-")) else 0


def draw(path):
    """Colours and how much they cover, DRAWN pixels high and wide; nothing for what can't be drawn."""
    if path.suffix == ".png":
        picture = cv2.imread(str(path), cv2.IMREAD_UNCHANGED)
        if picture is None or picture.ndim != 3 or picture.shape[2] != 4 or picture.dtype != numpy.uint8:
            return None
        return cv2.resize(picture, (DRAWN, DRAWN), interpolation=cv2.INTER_AREA if len(picture) > DRAWN else cv2.INTER_CUBIC)
    surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, DRAWN, DRAWN)
    try:
        svg = Rsvg.Handle.new_from_data(path.read_bytes())
        svg.set_stylesheet(CLASSES)
        place = Rsvg.Rectangle()
        place.width = place.height = DRAWN
        svg.render_document(cairo.Context(surface), place)
    except gi.repository.GLib.Error:
        return None
    surface.flush()
    drawn = numpy.ndarray((DRAWN, DRAWN, 4), numpy.uint8, surface.get_data()).astype(numpy.float32)
    cover = drawn[..., 3:]
    colours = numpy.where(cover > 0, 255 * drawn[..., :3] / numpy.maximum(cover, 1), 0)  # cairo has multiplied them
    return numpy.concatenate([colours, cover], 2).clip(0, 255).astype(numpy.uint8)


def letters():
    """What a text holds is no icon, but for the letters that look like one."""
    texts = [letter for letter in "ABCDEFGHJKLMNPQRSTUWYZabcdefghkmnpqrstuwyz0123456789%&$€@#§"] + ["OK", "Ab", "12", "ii", "ll", "No", "EN", "St"]
    found = []
    for family in "DejaVu Sans", "DejaVu Serif", "Liberation Sans", "Liberation Serif", "Liberation Mono":
        for weight in cairo.FONT_WEIGHT_NORMAL, cairo.FONT_WEIGHT_BOLD:
            for text in texts:
                surface = cairo.ImageSurface(cairo.FORMAT_A8, DRAWN, DRAWN)
                context = cairo.Context(surface)
                context.select_font_face(family, cairo.FONT_SLANT_NORMAL, weight)
                context.set_font_size(DRAWN * 0.9 / len(text))
                place = context.text_extents(text)
                context.move_to((DRAWN - place.width) / 2 - place.x_bearing, (DRAWN - place.height) / 2 - place.y_bearing)
                context.show_text(text)
                surface.flush()
                found.append(numpy.ndarray((DRAWN, DRAWN), numpy.uint8, surface.get_data()).copy())
    return found


def title_marks():
    """What the buttons in the titles of windows show, in some of them with strokes as thick as a third of it. By category."""
    OFTEN, found = 8, {}

    def add(name, size, draw_it):
        surface = cairo.ImageSurface(cairo.FORMAT_A8, DRAWN, DRAWN)
        context = cairo.Context(surface)
        context.translate((DRAWN - size) / 2, (DRAWN - size) / 2)
        draw_it(context)
        surface.flush()
        drawn = numpy.ndarray((DRAWN, DRAWN), numpy.uint8, surface.get_data()).copy()
        found.setdefault(1 + CATEGORIES.index(name), []).extend(OFTEN * [drawn])  # as most other icons have several sets

    for size in 48, 60, 76:
        for stroke in (size * share for share in (0.1, 0.17, 0.25, 0.33)):
            inner = size - stroke

            def frame(context, side=inner, x=stroke / 2, y=stroke / 2, top=0.0):
                context.set_line_width(stroke)
                context.rectangle(x, y, side, side)
                context.stroke()
                context.rectangle(x, y, side, top)
                context.fill()

            def cross(context):
                context.set_line_width(1.2 * stroke)
                for start, end in ((stroke / 2, inner + stroke / 2), (inner + stroke / 2, stroke / 2)):
                    context.move_to(start, stroke / 2)
                    context.line_to(end, inner + stroke / 2)
                context.stroke()

            def two_frames(context):
                frame(context, 0.65 * inner, y=stroke / 2 + 0.35 * inner)
                context.move_to(0.35 * inner, stroke / 2)
                context.line_to(inner + stroke / 2, stroke / 2)
                context.line_to(inner + stroke / 2, 0.65 * inner)
                context.stroke()

            def line(context):
                context.rectangle(0, size / 2, size, stroke)
                context.fill()
            add("X", size, cross)
            add("MINUS", size, line)
            if stroke < size / 4:
                add("MAXIMIZE", size, lambda context: frame(context, top=1.5 * stroke))
                add("RESTORE_DOWN", size, two_frames)
    return found


def is_plain(drawn):
    """Of one colour, which programs choose."""
    seen = drawn[..., :3][drawn[..., 3] > 128].astype(int)
    return len(seen) > 0 and numpy.abs(seen - seen[0]).max() < 24


def strength(drawn):
    """How much a drawing stands out, on a ground that it is made for."""
    if drawn.ndim == 2:
        return drawn.astype(numpy.float32)
    ground = numpy.float32(random.choice([(255, 255, 255), (240, 240, 240), (225, 225, 225), (250, 245, 240), (60, 50, 45)]))
    cover = drawn[..., 3].astype(numpy.float32) / 255
    return numpy.minimum(cover * numpy.abs(drawn[..., :3] - ground).sum(2), 765)


def redrawn(picture):
    """The same icon as another set might have it: with thinner or thicker strokes, or its outline alone."""
    chance = random.random()
    disc = cv2.getStructuringElement(cv2.MORPH_ELLIPSE, 2 * (2 * random.randint(1, 2) + 1,))
    if chance < 0.2:
        return cv2.dilate(picture, disc)
    if chance < 0.35:
        thinner = cv2.erode(picture, disc)
        return thinner if 2 * thinner.sum() > picture.sum() else picture
    if chance < 0.45:
        inside = cv2.erode(picture, cv2.getStructuringElement(cv2.MORPH_ELLIPSE, 2 * (2 * random.randint(3, 5) + 1,)))
        return picture - inside if 4 * inside.sum() > picture.sum() else picture
    return picture


def seen(drawn):
    """A drawing as it stands on some screen; nothing when little of it is to be seen."""
    picture = redrawn(strength(drawn))
    turn = cv2.getRotationMatrix2D((DRAWN / 2, DRAWN / 2), random.uniform(-6, 6) if random.random() < 0.4 else 0, 1)
    if random.random() < 0.3:
        turn[0, 1] += random.uniform(-0.12, 0.12)  # leaning
    turn[:, 2] += [random.uniform(-3, 3), random.uniform(-3, 3)]  # a part of a pixel later
    picture = cv2.warpAffine(picture, turn, (DRAWN, DRAWN))
    side = int(round(9 * 5 ** random.random() ** 1.3))
    other = max(8, round(side * random.uniform(0.82, 1.2))) if random.random() < 0.4 else side
    picture = cv2.resize(picture, (side, other), interpolation=cv2.INTER_AREA)
    return cut_out(picture)


def cut_out(picture):
    strongest = picture.max()
    if strongest < 60:
        return None
    picture = picture * (255 / strongest)
    if random.random() < 0.5:
        picture = 255 * (picture / 255) ** random.uniform(0.7, 1.4)
    rows, columns = (numpy.flatnonzero((picture > random.uniform(15, 90)).any(axis)) for axis in (1, 0))
    top, bottom, left, right = rows[0], rows[-1] + 1, columns[0], columns[-1] + 1
    if random.random() < 0.3:  # the edge of something else, or its shadow
        top, left = max(0, top - random.randrange(2)), max(0, left - random.randrange(2))
        bottom, right = bottom + random.randrange(2), right + random.randrange(2)
    return fitted(picture[top:bottom, left:right])


def fitted(picture):
    """As the server gives it to the network."""
    scale = (SIDE - 2 * MARGIN) / max(picture.shape)
    height, width = (max(1, int(round(side * scale))) for side in picture.shape)
    small = cv2.resize(picture, (width, height), interpolation=cv2.INTER_AREA if scale < 1 else cv2.INTER_LINEAR)
    canvas = numpy.zeros((SIDE, SIDE), numpy.float32)
    top, left = (SIDE - height) // 2, (SIDE - width) // 2
    canvas[top:top + height, left:left + width] = small
    return canvas.clip(0, 255).astype(numpy.uint8)
