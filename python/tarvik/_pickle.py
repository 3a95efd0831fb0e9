"""Makes a record again that another process has sent."""

from importlib import import_module
from operator import attrgetter


def received(module, name, fields):
    return attrgetter(name)(import_module(module))._received(fields)
