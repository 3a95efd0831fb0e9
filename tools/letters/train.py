#!/usr/bin/python3
"""Teaches the recognition server's network to read.

    tools/letters/train.py MINUTES [NETWORK] [--trainers 3]

Goes on from the file NETWORK, which is resources/letters/letters.onnx if none is named, and keeps there each minute what it has learnt. From
nothing, if there is no such file, it takes about two hours of four free processors. Each minute it tells how much is misread of texts that it
was not taught. More fonts and icons make it better: FONTCONFIG_FILE and XDG_DATA_DIRS name others than the system's. Needs python3-torch,
python3-onnx, python3-gi-cairo, gir1.2-pango-1.0 and python3-fonttools besides what the project needs.
"""
import argparse
import pathlib
import random
import sys

import numpy
import torch
from torch import multiprocessing, nn
from torch.nn import functional

from texts import FIRST_LETTER, LETTERS

sys.path.append(str(pathlib.Path(__file__).parents[1]))
import learning  # noqa: E402

KINDS = FIRST_LETTER + len(LETTERS)
BATCH, POOL = 32, 40_000
TARGET = pathlib.Path(__file__).parents[2] / "resources/letters/letters.onnx"


class Reader(nn.Module):
    """Gives the odds of each kind of letter at each column of strips that are 24 pixels high."""

    def __init__(self):
        super().__init__()
        self.shapes = nn.Sequential(
            learning.layer(1, 32, 5, stride=(2, 1), padding=2),
            learning.layer(32, 64, 3, stride=2, padding=1),
            learning.layer(64, 96, 3, stride=(2, 1), padding=1),
            learning.layer(96, 192, 3, padding=(0, 1)))
        self.near = learning.layer(192, 192, (1, 5), padding=(0, 2))
        self.far = learning.layer(192, 192, (1, 5), padding=(0, 4), dilation=(1, 2))
        self.farther = learning.layer(192, 192, (1, 5), padding=(0, 8), dilation=(1, 4))
        self.letters = nn.Conv2d(192, 2 * KINDS, 1)

    def forward(self, strips):  # two columns at a time
        seen = self.shapes(strips)
        for surroundings in self.near, self.far, self.farther:
            seen = seen + surroundings(seen)
        return self.letters(seen)


def by_column(answer):
    """The logarithms of the odds: strips x columns x kinds."""
    count, _, _, pairs = answer.shape
    return answer.float().view(count, 2, KINDS, pairs).permute(0, 3, 1, 2).reshape(count, 2 * pairs, KINDS).log_softmax(-1)


def varied(picture):
    """The same strip as another screen would show it."""
    picture = picture.astype(numpy.float32)
    if random.random() < 0.5:
        picture = 255 * (picture / 255) ** random.uniform(0.75, 1.3)
    if random.random() < 0.15:
        picture = picture * random.uniform(0.6, 1)
    if random.random() < 0.1:
        picture = picture + numpy.random.randn(*picture.shape) * random.uniform(0, 8)
    return picture / 255


def as_input(pictures):
    return torch.from_numpy(numpy.stack(pictures)[:, None].astype(numpy.float32)).to(memory_format=torch.channels_last)


def loss_of(network, strips):
    with torch.autocast("cpu", dtype=torch.bfloat16):
        answer = network(as_input([varied(picture) for picture, _ in strips]))
    odds = by_column(answer)
    kinds = torch.tensor([kind for _, letters in strips for _, kind in letters])
    counts = torch.tensor([len(letters) for _, letters in strips])
    columns = torch.full((len(strips),), odds.shape[1])
    return functional.ctc_loss(odds.transpose(0, 1), kinds, columns, counts, zero_infinity=True) + 0.1 * misplaced(odds, strips)


def misplaced(odds, strips):
    """How far the letters are from where they stand. Without it, a new network would not find out for hours what to look at."""
    kinds = numpy.zeros(odds.shape[:2], numpy.int64)
    for row, (_, letters) in zip(kinds, strips):
        for middle, _ in letters:
            row[max(0, int(middle) - 1):int(middle) + 2] = -1  # may be any of these
        for middle, kind in letters:
            row[min(len(row) - 1, int(middle))] = kind
    return functional.nll_loss(odds.reshape(-1, KINDS), torch.from_numpy(kinds).flatten(), ignore_index=-1)


def share_misread(network, strips):
    network.eval()
    with torch.no_grad():
        kinds = by_column(network(as_input([picture / 255 for picture, _ in strips]))).argmax(-1).tolist()
    network.train()
    wrong = letters = 0
    for row, (_, there) in zip(kinds, strips):
        read = [kind for kind, last in zip(row, [0] + row) if kind and kind != last]
        wrong += distance(read, [kind for _, kind in there])
        letters += len(there)
    return wrong / letters


def distance(a, b):
    row = list(range(len(b) + 1))
    for i, x in enumerate(a, 1):
        last, row[0] = row[0], i
        for j, y in enumerate(b, 1):
            last, row[j] = row[j], min(row[j] + 1, row[j - 1] + 1, last + (x != y))
    return row[-1]


def draw_strips(queue):
    import lines
    while True:
        queue.put([lines.strip() for _ in range(32)])


class Lessons:
    network, decay = Reader, 1e-3

    def __init__(self, queue):
        self.queue, self.pool = queue, []

    def loss(self, network):
        while len(self.pool) < 600 or not self.queue.empty():
            for strip in self.queue.get():
                self.pool.append(strip)
                if len(self.pool) > POOL:
                    self.pool.pop(random.randrange(POOL))
        return loss_of(network, random.choices(self.pool, k=BATCH))

    def check(self):
        return [strip for _ in range(8) for strip in self.queue.get()]

    def mistakes(self, network, strips):
        return f"{100 * share_misread(network, strips):.2f} % of the letters misread"

    def save(self, network, path):
        learning.save(network, torch.zeros(1, 1, 24, 512), path, ["strips", "letters"], {0: "count", 3: "width"})


def main():
    parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    parser.add_argument("minutes", type=float)
    parser.add_argument("network", type=pathlib.Path, nargs="?", default=TARGET)
    parser.add_argument("--trainers", type=int, default=3)
    options = parser.parse_args()
    queue = multiprocessing.Queue(40)
    multiprocessing.Process(target=draw_strips, args=(queue,), daemon=True).start()
    learning.teach(Lessons(queue), options.minutes, options.network, options.trainers)


if __name__ == "__main__":
    main()
