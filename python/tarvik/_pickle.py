"""Makes objects again that another process has sent."""

from importlib import import_module
from operator import attrgetter

from tarvik._core import HttpResponse


def received(module, name, fields):
    """A record."""
    return attrgetter(name)(import_module(module))._received(fields)


def response(fields):
    """The answer of a web server."""
    return HttpResponse(**fields)
