"""What the AI service may know of the variables."""
import datetime
import decimal
import math
import zoneinfo
from collections.abc import Mapping

from tarvik_editor.variables import VaultSecretValue

PLACEHOLDER = "placeholder: xyz"  # all that is told of an entry of the vault
LARGEST = 2**63


class _Refused(Exception):
    pass


def _plain(value):
    """Only what is plain data through and through: a secret may hide in anything else."""
    kind = type(value)
    if kind in (str, bool, type(None), datetime.date, datetime.datetime):
        return value
    if kind is int and -LARGEST <= value < LARGEST:
        return value
    if kind in (float, decimal.Decimal) and math.isfinite(value):
        return float(value)
    if kind is zoneinfo.ZoneInfo and value.key:
        return value.key
    if isinstance(value, Mapping):
        return {str(_plain(key)): _plain(item) for key, item in value.items()}
    if isinstance(value, (list, tuple, set)):
        return [_plain(item) for item in value]
    raise _Refused


def _shared(name, value):
    if isinstance(value, VaultSecretValue):
        if not name.isidentifier():
            raise _Refused
        return [name, PLACEHOLDER, "str"]
    plain = _plain(value)
    return [name, plain, "string" if type(plain) is str else type(plain).__name__]


def shared_variables(variables):
    """The name, the value and the type of each variable that the service may see."""
    found = []
    for name in list(variables or ()):
        try:
            if isinstance(name, str) and name.strip():
                found.append(_shared(name, variables[name]))
        except (_Refused, KeyError, RuntimeError):  # a run may change them meanwhile
            pass
    return found


def inside(value, step):
    """Whether keys lead into a value, and what stands there; None when that is unknown. Runs no code of the value's."""
    key = int(step) if step.isdecimal() else step
    if isinstance(value, dict):
        return True, dict.get(value, key)
    if isinstance(value, (list, tuple)):
        return True, value[key] if isinstance(key, int) and key < len(value) else None
    try:
        return False, object.__getattribute__(value, "__dict__").get(step)
    except AttributeError:
        return False, None
