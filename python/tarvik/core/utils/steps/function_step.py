import functools

from .base import BaseStep

__all__ = ["FunctionStep", "step"]


class FunctionStep(BaseStep):
    """A step that calls a function."""

    def __init__(self, fn, name=None, description=None, metric=None):
        if not callable(fn):
            raise TypeError("`fn` must be callable")
        super().__init__(name or getattr(fn, "__name__", "FunctionStep"), description, metric)
        self.fn = fn

    def run(self, *args, **keywords):
        return self.fn(*args, **keywords)


def step(fn=None, *, name=None, description=None, metric=None):
    """Makes a function or method a step of the scenario.

        @step
        def log_in(self): ...

        @step(name="Read invoices", metric="invoices")
        def read(self, folder): ...

    The run's statistics show every call with its time and how it ended. `metric`, a `StepMetric` or the name
    of a counter, is counted at every call.
    """
    if fn is None:
        return functools.partial(step, name=name, description=description, metric=metric)
    function_step = FunctionStep(fn, name, description, metric)

    @functools.wraps(fn)
    def call(*args, **keywords):
        return function_step(*args, **keywords)

    return call
