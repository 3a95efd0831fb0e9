from abc import abstractmethod

from tarvik import _core

__all__ = ["BaseStep", "RootStep"]


class BaseStep(_core.BaseStep):
    """Work that the run of a scenario records each time it is done. Steps of the same name are equal.

    `metric`, a `StepMetric` or the name of a counter, is counted at every call.
    """

    def __init__(self, name, description=None, metric=None):
        super().__init__(name, description, _core.StepMetric(name=metric) if isinstance(metric, str) else metric)
        self._open = []

    @property
    def run_id(self):
        """The id of the innermost call that is still going on, or None."""
        return self._open[-1].id if self._open else None

    @abstractmethod
    def run(self, *args, **keywords):
        """Does the work."""
        raise NotImplementedError(f"{type(self).__name__} has no run method")

    def __call__(self, *args, **keywords):
        call = _core.StepCall(self)
        if call.run is None:  # no scenario runs
            return self.run(*args, **keywords)
        self._open.append(call.run)
        try:
            result = self.run(*args, **keywords)
        except BaseException as error:
            call.fail(error)
            raise
        finally:
            self._open.pop()
        call.finish()
        return result


class RootStep(BaseStep):
    """Names the run of a whole scenario."""

    def __init__(self):
        super().__init__("__root__")

    def run(self, *args, **keywords):
        raise RuntimeError("Root step can not be run")
