"""Several processes teach one network together. It lies in a file from which others can go on."""
import os
import time

import onnx.numpy_helper
import torch
from torch import multiprocessing, nn

FIRST_RATE, LATER_RATE = 1.2e-3, 5e-4  # of learning, from nothing and going on


def layer(before, after, size, **more):
    return nn.Sequential(nn.Conv2d(before, after, size, bias=False, **more), nn.BatchNorm2d(after), nn.ReLU(inplace=True))


def weights(network):
    return [value for value in network.state_dict().values() if value.is_floating_point()]


def set_weights(network, flat):
    for value, part in zip(weights(network), flat.split([value.numel() for value in weights(network)])):
        value.copy_(part.view_as(value))


def load(network, path):
    tensors = {tensor.name: torch.from_numpy(onnx.numpy_helper.to_array(tensor).copy()) for tensor in onnx.load(path).graph.initializer}
    network.load_state_dict(network.state_dict() | tensors)
    return network


def save(network, example, path, names, changing):
    """With all that is needed to go on from there. `changing` tells which sides may have another length than those of the example."""
    new = path.with_suffix(".new")
    torch.onnx.export(network.eval(), example, new, opset_version=11, training=torch.onnx.TrainingMode.PRESERVE, do_constant_folding=False,
                      input_names=names[:1], output_names=names[1:], dynamic_axes={name: changing for name in names})
    os.replace(new, path)


def train(number, lessons, common, end, rate, path):
    """Each trainer has a network of its own, and draws it and the common one towards each other now and then."""
    torch.set_num_threads(1)
    network = lessons.network().to(memory_format=torch.channels_last)
    with torch.no_grad():
        set_weights(network, common)
    optimiser = torch.optim.AdamW(network.parameters(), lr=rate, weight_decay=lessons.decay)
    begin = told = time.time()
    average = common.clone()
    check = lessons.check() if number == 0 else None
    for step in range(1, 1_000_000_000):
        left = (end - time.time()) / (end - begin)
        for group in optimiser.param_groups:
            group["lr"] = rate * min(1, step / 60, max(0.01, 4 * left))
        optimiser.zero_grad()
        lessons.loss(network).backward()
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
            result = lessons.network()
            with torch.no_grad():
                set_weights(result, average)
            lessons.save(result, path)
            print(f"{time.strftime('%H:%M')}  {step} steps, {lessons.mistakes(result.eval(), check)}", flush=True)
        if left <= 0:
            return


def teach(lessons, minutes, path, trainers):
    """`lessons` tells what there is to learn: its `network`, how much of each weight is lost (`decay`), the `loss` of a network with the next examples,
    what is kept to `check` it and how many `mistakes` it makes there, and how to `save` it."""
    first, rate = (load(lessons.network(), path), LATER_RATE) if path.exists() else (lessons.network(), FIRST_RATE)
    common, end = torch.cat([value.flatten() for value in weights(first)]).share_memory_(), time.time() + 60 * minutes
    running = [multiprocessing.Process(target=train, args=(number, lessons, common, end, rate, path)) for number in range(trainers)]
    for trainer in running:
        trainer.start()
    for trainer in running:
        trainer.join()
