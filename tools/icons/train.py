#!/usr/bin/python3
"""Teaches the recognition server's network to know icons.

    tools/icons/train.py MINUTES FOLDER... [--trainers 3]

The folders hold sets of icons as SVG or PNG files, whose names tell what they are (names.txt). Of every hundredth icon it is not taught, but tells
each minute how many of them it names. Goes on from resources/icons/icons.onnx; from nothing, if there is no such file, it takes half an hour of
three free processors. Needs python3-torch, python3-onnx, python3-opencv, python3-gi-cairo and gir1.2-rsvg-2.0 besides what the project needs.

It has learnt from the npm packages @fortawesome/fontawesome-free, bootstrap-icons, @mdi/svg, @material-design-icons/svg, lucide-static, @tabler/icons,
remixicon, ionicons, @primer/octicons, boxicons, @phosphor-icons/core, heroicons and @fluentui/svg-icons, and from the themes in the Debian packages
adwaita-icon-theme, breeze-icon-theme, gnome-icon-theme and mate-icon-theme.
"""
import argparse
import pathlib
import random
import sys
import time

import cv2
import numpy
import torch
from torch import multiprocessing, nn
from torch.nn import functional

import drawings

sys.path.append(str(pathlib.Path(__file__).parents[1]))
import learning  # noqa: E402

BATCH = 256
OTHERS, PAIRS = 0.35, 0.03  # shares of what has no category
TARGET = pathlib.Path(__file__).parents[2] / "resources/icons/icons.onnx"


class Namer(nn.Module):
    """Gives the odds of each category, the first of which is none, for icons as `drawings.fitted` makes them."""

    def __init__(self):
        super().__init__()
        self.shapes = nn.Sequential(
            learning.layer(1, 32, 5, stride=2, padding=2),
            learning.layer(32, 64, 3, padding=1),
            learning.layer(64, 96, 3, stride=2, padding=1),
            learning.layer(96, 128, 3, padding=1),
            learning.layer(128, 192, 3, stride=2, padding=1))
        self.whole = nn.Sequential(nn.Dropout(0.25), learning.layer(192, 192, 4), nn.Dropout(0.2),
                                   nn.Conv2d(192, 1 + len(drawings.CATEGORIES), 1), nn.Flatten())

    def forward(self, icons):
        return self.whole(self.shapes(icons))


def as_input(icons):
    return torch.from_numpy(icons[:, None].astype(numpy.float32) / 255).to(memory_format=torch.channels_last)


def drawn(path):
    kind = drawings.category(path)
    picture = None if kind is None else drawings.draw(path)
    if picture is None or picture[..., 3].max() < 100:
        return None
    return kind, picture[..., 3].copy() if drawings.is_plain(picture) else picture


def draw_all(folders):
    """Drawings by their category."""
    files = [path for folder in folders for path in sorted(folder.rglob("*")) if path.suffix in (".svg", ".png") and path.is_file()]
    kinds = {0: drawings.letters()} | drawings.title_marks()
    with multiprocessing.Pool() as pool:
        for icon in filter(None, pool.imap(drawn, files, 64)):
            kinds.setdefault(icon[0], []).append(icon[1])
    return kinds


def example(kinds):
    names = [kind for kind in kinds if kind]
    while True:
        kind = 0 if random.random() < OTHERS else random.choices(names, [len(kinds[name]) ** 0.5 for name in names])[0]
        icon = drawings.seen(random.choice(kinds[kind]))
        if icon is None:
            continue
        beside = drawings.seen(random.choice(kinds[0])) if random.random() < PAIRS else None
        return (icon, kind) if beside is None else (drawings.fitted(numpy.hstack([icon, beside]).astype(numpy.float32)), 0)


def draw_examples(kinds, queue, seed):
    random.seed(seed)
    cv2.setNumThreads(1)
    while True:
        icons, names = zip(*(example(kinds) for _ in range(BATCH)))
        queue.put((numpy.stack(icons), numpy.array(names)))


class Lessons:
    network, decay = Namer, 2e-2

    def __init__(self, queue, kept):
        self.queue, self.kept, self.examples = queue, kept, 0

    def loss(self, network):
        icons, names = self.queue.get()
        self.examples += 1
        with torch.autocast("cpu", dtype=torch.bfloat16):
            answer = network(as_input(icons))
        names = torch.from_numpy(names)
        loss = functional.cross_entropy(answer.float(), names, reduction="none")
        if self.examples > 500:  # some have a name that tells nothing, and look like a category all the same
            looks_alike = (names == 0) & (answer.detach().float().softmax(1)[:, 1:].max(1)[0] > 0.9)
            loss = loss.masked_fill(looks_alike, 0)
        return loss.mean()

    def check(self):
        random.seed(1)
        icons = [(drawings.seen(picture), kind) for kind, pictures in self.kept.items() for picture in pictures for _ in range(3)]
        return [numpy.array(part) for part in zip(*(icon for icon in icons if icon[0] is not None))]

    def mistakes(self, network, kept):
        icons, names = kept
        with torch.no_grad():
            odds, found = network(as_input(icons)).softmax(1).max(1)
        is_named, is_right = ((odds > 0.8) & (found > 0)).numpy(), found.numpy() == names
        named, others = names > 0, names == 0
        return (f"{100 * (is_named & is_right)[named].mean():.1f} % named, {100 * (is_named & ~is_right)[named].mean():.1f} % misnamed, "
                f"{100 * is_named[others].mean():.1f} % of the others named")

    def save(self, network, path):
        learning.save(network, torch.zeros(1, 1, drawings.SIDE, drawings.SIDE), path, ["icons", "categories"], {0: "count"})
        path.with_suffix(".txt").write_text("\n".join(drawings.CATEGORIES) + "\n")


def main():
    parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    parser.add_argument("minutes", type=float)
    parser.add_argument("folders", type=pathlib.Path, nargs="+")
    parser.add_argument("--trainers", type=int, default=3)
    options = parser.parse_args()
    kinds = draw_all(options.folders)
    kept = {kind: pictures[::100] for kind, pictures in kinds.items()}
    taught = {kind: [picture for i, picture in enumerate(pictures) if i % 100] for kind, pictures in kinds.items() if len(pictures) > 1}
    queue = multiprocessing.Queue(30)
    multiprocessing.Process(target=draw_examples, args=(taught, queue, time.time()), daemon=True).start()
    learning.teach(Lessons(queue, kept), options.minutes, TARGET, options.trainers)


if __name__ == "__main__":
    main()
