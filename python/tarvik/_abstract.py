"""Compiled classes that scripts must complete."""

import functools


def abstract(cls, method, doc):
    """Makes only those subclasses constructible that have a `method` of their own."""
    construct = cls.__init__

    def missing(self, *args, **keywords):
        raise NotImplementedError(f"{type(self).__name__} has no method {method}")

    @functools.wraps(construct)
    def __init__(self, *args, **keywords):
        if getattr(type(self), method) is missing:
            raise TypeError(f"Can't instantiate abstract class {type(self).__name__} with abstract method {method}")
        construct(self, *args, **keywords)

    missing.__name__, missing.__doc__ = method, doc
    cls.__init__ = __init__
    setattr(cls, method, missing)
