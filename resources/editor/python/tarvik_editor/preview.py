"""What the editor shows of an expression and its value while the expression is typed."""
import pprint
import re

from tarvik import Secret
from tarvik._core import secrets_given_out

from tarvik_editor import sandbox, variables


def _message(error):
    """In lower case, as it stands behind "Note: "; names keep their case."""
    text = re.sub(r" \(<\w+>, line \d+\)$", "", str(error)) or type(error).__name__
    if "invalid syntax" in text.lower():
        return "Invalid syntax"
    if isinstance(error, KeyError):
        text = f"there is no {text}"
    parts = re.split(r"('[^']*')", text)
    parts[::2] = [part.lower() for part in parts[::2]]
    return "".join(parts).strip(" \t\n\r\v\f,")


def preview(code, names):
    """([value], error, whether a secret was read out). Where finding out could change something, neither is there."""
    before = secrets_given_out()
    found, error = [], ""
    try:
        found = sandbox.preview(code, names)
    except Exception as raised:
        error = _message(raised)
    return found, error, secrets_given_out() > before


def short_text(value):
    """As str() gives it, but cut where nobody reads on."""
    if isinstance(value, Secret):
        return "********"
    if isinstance(value, str):
        return value[:variables.LONGEST_TEXT]
    return variables.line(value) if isinstance(value, (list, tuple, set, frozenset, dict)) else str(value)


def full_text(value):
    return value if isinstance(value, str) else pprint.pformat(value)
