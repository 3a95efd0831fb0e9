"""What the AI service may know of the variables."""
import datetime
import decimal
import math
import zoneinfo
from collections.abc import Mapping

from tarvik import Secret
from tarvik_editor.variables import VaultSecretValue

PLACEHOLDER = "placeholder: xyz"  # all that is told of an entry of the vault
LARGEST = 2**63


class _Refused(Exception):
    pass


def _secrets(variables):
    """Texts that expressions may have put into other variables, as f"Bearer {key}" does."""
    found = []
    for name in list(variables or ()):
        try:
            value = variables[name]
            secret = value.value if isinstance(value, VaultSecretValue) else value
        except Exception:  # the vault is locked, so no expression could read it either
            continue
        if isinstance(secret, Secret) and secret:
            found.append(str(secret))
    return found


def _plain(value, secrets):
    """Only what is plain data through and through: a secret may hide in anything else."""
    if isinstance(value, str):
        value = str.__str__(value)  # a cell of a table is one too
    kind = type(value)
    if kind in (str, int) and any(secret in str(value) for secret in secrets):
        raise _Refused
    if kind in (str, bool, type(None), datetime.date, datetime.datetime):
        return value
    if kind is int and -LARGEST <= value < LARGEST:
        return value
    if kind in (float, decimal.Decimal) and math.isfinite(value):
        return float(value)
    if kind is zoneinfo.ZoneInfo and value.key:
        return value.key
    if isinstance(value, Mapping):
        return {str(_plain(key, secrets)): _plain(item, secrets) for key, item in value.items()}
    if isinstance(value, (list, tuple, set)):
        return [_plain(item, secrets) for item in value]
    raise _Refused


def _shared(name, value, secrets, names_entries):
    if isinstance(value, VaultSecretValue):
        if not names_entries or not name.isidentifier():
            raise _Refused
        return [name, PLACEHOLDER, "str"]
    plain = _plain(value, secrets)
    return [name, plain, "string" if type(plain) is str else type(plain).__name__]


def shared_variables(variables, names_entries):
    """The name, the value and the type of each variable that the service may see."""
    found, secrets = [], _secrets(variables)
    for name in list(variables or ()):
        try:
            if isinstance(name, str) and name.strip():
                found.append(_shared(name, variables[name], secrets, names_entries))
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
