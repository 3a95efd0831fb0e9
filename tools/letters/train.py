#!/usr/bin/python3
"""Teaches the recognition server's network to read.

    tools/letters/train.py MINUTES [NETWORK] [--trainers 3]

Goes on from the file NETWORK, which is resources/letters/letters.onnx if none is named, and keeps there each minute what it has learnt. From
nothing, if there is no such file, it takes about two hours of four free processors. Each minute it tells how much is misread of texts that it
was not taught. More fonts and icons make it better: FONTCONFIG_FILE and XDG_DATA_DIRS name others than the system's. Needs python3-torch,
python3-onnx, python3-gi-cairo, gir1.2-pango-1.0 and python3-fonttools besides what the project needs.
"""
import argparse
import os
import pathlib
import random
import time

import numpy
import onnx.numpy_helper
import torch
from torch import multiprocessing, nn
from torch.nn import functional

from texts import FIRST_LETTER, LETTERS

KINDS = FIRST_LETTER + len(LETTERS)
BATCH, POOL = 32, 40_000
FIRST_RATE, LATER_RATE = 1.2e-3, 5e-4  # of learning, from nothing and going on
TARGET = pathlib.Path(__file__).parents[2] / "resources/letters/letters.onnx"


class Reader(nn.Module):
    """Gives the odds of each kind of letter at each column of strips that are 24 pixels high."""

    def __init__(self):
        super().__init__()

        def layer(before, after, size, **more):
            return nn.Sequential(nn.Conv2d(before, after, size, bias=False, **more), nn.BatchNorm2d(after), nn.ReLU(inplace=True))
        self.shapes = nn.Sequential(
            layer(1, 32, 5, stride=(2, 1), padding=2),
            layer(32, 64, 3, stride=2, padding=1),
            layer(64, 96, 3, stride=(2, 1), padding=1),
            layer(96, 192, 3, padding=(0, 1)))
        self.near = layer(192, 192, (1, 5), padding=(0, 2))
        self.far = layer(192, 192, (1, 5), padding=(0, 4), dilation=(1, 2))
        self.farther = layer(192, 192, (1, 5), padding=(0, 8), dilation=(1, 4))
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


def weights(network):
    return [value for value in network.state_dict().values() if value.is_floating_point()]


def set_weights(network, flat):
    for value, part in zip(weights(network), flat.split([value.numel() for value in weights(network)])):
        value.copy_(part.view_as(value))


def draw_strips(queue):
    import lines
    while True:
        queue.put([lines.strip() for _ in range(32)])


def load(path):
    tensors = {tensor.name: torch.from_numpy(onnx.numpy_helper.to_array(tensor).copy()) for tensor in onnx.load(path).graph.initializer}
    network = Reader()
    network.load_state_dict(network.state_dict() | tensors)
    return network


def save(network, path):
    """With all that is needed to go on from there."""
    new = path.with_suffix(".new")
    torch.onnx.export(network.eval(), torch.zeros(1, 1, 24, 512), new, opset_version=11, training=torch.onnx.TrainingMode.PRESERVE,
                      do_constant_folding=False, input_names=["strips"], output_names=["letters"],
                      dynamic_axes={"strips": {0: "count", 3: "width"}, "letters": {0: "count", 3: "width"}})
    os.replace(new, path)


def train(number, common, queue, end, rate, path):
    """Each trainer has a network of its own, and draws it and the common one towards each other now and then."""
    torch.set_num_threads(1)
    network = Reader().to(memory_format=torch.channels_last)
    with torch.no_grad():
        set_weights(network, common)
    optimiser = torch.optim.AdamW(network.parameters(), lr=rate, weight_decay=1e-3)
    begin = told = time.time()
    average, pool = common.clone(), []
    check = [strip for _ in range(8) for strip in queue.get()] if number == 0 else None
    for step in range(1, 1_000_000_000):
        while len(pool) < 600 or not queue.empty():
            for strip in queue.get():
                pool.append(strip)
                if len(pool) > POOL:
                    pool.pop(random.randrange(POOL))
        left = (end - time.time()) / (end - begin)
        for group in optimiser.param_groups:
            group["lr"] = rate * min(1, step / 60, max(0.01, 4 * left))
        optimiser.zero_grad()
        loss_of(network, random.choices(pool, k=BATCH)).backward()
        nn.utils.clip_grad_norm_(network.parameters(), 2)
        optimiser.step()
        if step % 12 == 0:
            with torch.no_grad():
                own = torch.cat([value.flatten() for value in weights(network)])
                apart = 0.4 * (own - common)
                common += apart
                set_weights(network, own - apart)
                average = 0.97 * average + 0.03 * common
        if number == 0 and (time.time() > told + 60 or left <= 0):
            told = time.time()
            result = Reader()
            with torch.no_grad():
                set_weights(result, average)
            save(result, path)
            print(f"{time.strftime('%H:%M')}  {step} steps, {100 * share_misread(result, check):.2f} % of the letters misread", flush=True)
        if left <= 0:
            return


def main():
    parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    parser.add_argument("minutes", type=float)
    parser.add_argument("network", type=pathlib.Path, nargs="?", default=TARGET)
    parser.add_argument("--trainers", type=int, default=3)
    options = parser.parse_args()
    first, rate = (load(options.network), LATER_RATE) if options.network.exists() else (Reader(), FIRST_RATE)
    common = torch.cat([value.flatten() for value in weights(first)]).share_memory_()
    queue, end = multiprocessing.Queue(40), time.time() + 60 * options.minutes
    multiprocessing.Process(target=draw_strips, args=(queue,), daemon=True).start()
    trainers = [multiprocessing.Process(target=train, args=(number, common, queue, end, rate, options.network))
                for number in range(options.trainers)]
    for trainer in trainers:
        trainer.start()
    for trainer in trainers:
        trainer.join()


if __name__ == "__main__":
    main()
