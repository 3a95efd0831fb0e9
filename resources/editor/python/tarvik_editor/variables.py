"""The variables of runs, and what the editor shows of them."""
import ast
import decimal
import itertools
import sys
from collections.abc import Iterable, Mapping, MutableMapping, MutableSet, Sequence, Set

from tarvik_editor import sandbox, support

SINGLE_VALUES = (type(None), int, float, complex, str, bytes, bytearray, memoryview, decimal.Decimal)
LONGEST_TEXT = 1000  # of a value that is shown in one line


class VariableDict(MutableMapping):
    """Calls `changed` after each change. Any thread may read and write it at any time."""

    def __init__(self, changed):
        self._entries = {}
        self.changed = changed

    def __getitem__(self, name):
        return self._entries[name]

    def __setitem__(self, name, value):
        self._entries[name] = value
        self.changed()

    def __delitem__(self, name):
        del self._entries[name]
        self.changed()

    def __iter__(self):
        return iter(tuple(self._entries))  # others may add some meanwhile, or delete some

    def copy(self):
        return self._entries.copy()

    def values(self):
        return self.copy().values()

    def items(self):
        return self.copy().items()

    def __or__(self, other):
        return self.copy() | dict(other)

    def __ror__(self, other):
        return dict(other) | self.copy()

    def __ior__(self, other):
        self.update(other)
        return self

    def __len__(self):
        return len(self._entries)

    def __repr__(self):
        return repr(self._entries)


class VaultSecretValue:
    """An entry of the vault among the variables. Its secret is read when an expression uses it."""

    def __init__(self, key, read):
        self.key = key
        self._read = read

    @property
    def value(self):
        return self._read()

    def serialize(self):
        return {"value": self.key}

    def __repr__(self):
        return "********"


def _is_closed(value):
    """A client for mail is shown without what it holds."""
    module = sys.modules.get("tarvik.modules.email")
    return isinstance(value, (*SINGLE_VALUES, VaultSecretValue)) or bool(module) and isinstance(value, module.EmailClient)


def _attributes(value):
    for name in sorted(dir(value)):
        if not name.startswith("_"):
            try:
                found = getattr(value, name)
            except Exception as error:
                found = error
            if not callable(found):
                yield name, found


def _children(value):
    if _is_closed(value):
        return []
    if isinstance(value, (Sequence, Set)):
        return list(enumerate(value))
    if isinstance(value, Mapping):
        return list(value.items())
    return list(_attributes(value))


def _path(parent, owner, key):
    if parent is None:
        return key if isinstance(key, str) and key.isidentifier() else repr(key)
    return f"{parent}[{key!r}]" if isinstance(owner, (Sequence, Set, Mapping)) else f"{parent}.{key}"


def line(value):
    """The value as a script would write it, cut where nobody reads on."""
    if isinstance(value, bytes):
        return "'<Binary Data>'"
    if isinstance(value, str) or type(value) in (list, tuple):
        value = value[:LONGEST_TEXT]
    elif type(value) in (set, frozenset, dict) and len(value) > LONGEST_TEXT:
        start = itertools.islice(value.items() if type(value) is dict else value, LONGEST_TEXT)
        value = type(value)(start)
    try:
        text = repr(value)
    except Exception as error:
        text = f"<{type(error).__name__}: {error}>"
    return text if len(text) <= LONGEST_TEXT else text[:LONGEST_TEXT] + "..."


def _icon(value):
    if isinstance(value, SINGLE_VALUES):
        return "value"
    if isinstance(value, Sequence):
        return "list"
    return "dictionary" if isinstance(value, (Mapping, MutableSet)) else "collection"


def _may_have_children(value):
    if _is_closed(value):
        return False
    return len(value) > 0 if isinstance(value, (Sequence, Set, Mapping)) else True


def rows(value, path):
    """What stands below a value: (value, key, type, line, path, icon, can be iterated, may have children)."""
    children = _children(value)
    try:
        children.sort(key=lambda child: child[0])
    except TypeError:
        pass  # keys of several kinds stay in their order
    return [(child, str(key), type(child).__name__, line(child), _path(path, value, key), _icon(child),
             isinstance(child, Iterable), _may_have_children(child)) for key, child in children]


class PromptVariableException(Exception):
    def __init__(self, message="Variable references not supported in path expressions."):
        super().__init__(message)


def _steps(path):
    """The way to a value as pairs: whether the next one is an attribute, and its name or key."""
    try:
        node = ast.parse(path.strip(), mode="eval").body
    except SyntaxError:
        raise ValueError(f"Invalid path syntax: {path}") from None
    steps = []
    while isinstance(node, (ast.Attribute, ast.Subscript)):
        if isinstance(node, ast.Attribute):
            steps.append((True, node.attr))
        elif any(isinstance(part, ast.Name) for part in ast.walk(node.slice)):
            raise PromptVariableException
        else:
            steps.append((False, sandbox.evaluate(ast.unparse(node.slice), {})))
        node = node.value
    if isinstance(node, ast.Name):
        return [(False, node.id), *reversed(steps)]
    if isinstance(node, ast.Constant) and isinstance(node.value, str):  # a variable whose name is no identifier
        return [(False, node.value), *reversed(steps)]
    raise ValueError(f"Invalid path: {path}")


def _walk(value, steps):
    for is_attribute, key in steps:
        value = getattr(value, key) if is_attribute else value[key]
    return value


def get_by_path(variables, path):
    return _walk(variables, _steps(path))


def set_by_path(variables, path, value):
    """Changes one value inside the variables, or makes a variable."""
    *way, (is_attribute, key) = _steps(path)
    owner = _walk(variables, way)
    if is_attribute:
        setattr(owner, key, value)
    else:
        owner[key] = value
