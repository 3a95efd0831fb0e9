from functools import wraps

from tarvik._core import Secret
from tarvik._core.cloud import LLMUsage, Variable, VarReference


def _with_kind_of_secret(init):
    """The runtime knows a script's own kind of secret only as a secret; the variable keeps its name."""
    @wraps(init)
    def __init__(self, *args, **keywords):
        init(self, *args, **keywords)
        given = dict(zip(("value", "data_type"), args), **keywords)
        if isinstance(given.get("value"), Secret) and "data_type" not in given:
            self.data_type = type(given["value"]).__name__

    return __init__


Variable.__init__ = _with_kind_of_secret(Variable.__init__)
