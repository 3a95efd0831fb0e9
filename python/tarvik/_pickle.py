"""Makes objects again that another process has sent."""

from importlib import import_module
from operator import attrgetter


def received(module, name, fields):
    """A record."""
    return attrgetter(name)(import_module(module))._received(fields)


def made(module, name, arguments):
    """What its constructor makes whole."""
    return attrgetter(name)(import_module(module))(**arguments)
