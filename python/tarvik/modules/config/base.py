import codecs
from abc import ABC, abstractmethod
from functools import cache
from typing import Generic, TypeVar

from tarvik._scenario import resolve_config_path, safe_attribute_name

__all__ = ["BaseConfig", "NormalizedBox", "resolve_config_path"]

T = TypeVar("T")
_safe_name = cache(safe_attribute_name)


class _MissingKey(KeyError, AttributeError):
    """Either way of asking for a key expects an error of its own."""


def _converted(value, mapping):
    """The value with `mapping` in place of every dict in it."""
    if isinstance(value, dict):
        return mapping(value)
    if type(value) in (list, tuple):
        return type(value)(_converted(item, mapping) for item in value)
    return value


def _merged(left, right):
    both = dict(left)
    for key, value in dict.items(right):
        nested = isinstance(value, dict) and isinstance(both.get(key), dict)
        both[key] = _merged(both[key], value) if nested else value
    return both


class NormalizedBox(dict):
    """A dict whose keys are attributes too, in a simple spelling.

        box = NormalizedBox({"smtpServer": "mail.example", "Číslo účtu.": 7})
        box.smtp_server, box.cislo_uctu, box["Číslo účtu."]

    The keys stay as they were written. Mappings inside it are boxes as well. A key comes before a method of the same name:
    where one is called "items", `dict.items(box)` still gives all of them.
    """

    def __init__(self, *args, **keywords):
        super().__init__()
        NormalizedBox.update(self, *args, **keywords)

    def __getattribute__(self, name):
        if not name.startswith("_") and hasattr(NormalizedBox, name) and (key := self._key(name)) in self:
            return self[key]
        return super().__getattribute__(name)

    def __setitem__(self, key, value):
        super().__setitem__(key, _converted(value, NormalizedBox))

    def __missing__(self, key):
        raise _MissingKey(key)

    def __getattr__(self, name):
        return self[self._key(name)]

    def __setattr__(self, name, value):
        self[self._key(name)] = value

    def __delattr__(self, name):
        del self[self._key(name)]

    def _key(self, name):
        """The stored key that an attribute means; the name itself when there is none."""
        if name in self or name.startswith("__"):
            return name
        safe = _safe_name(name)
        return next((key for key in self if isinstance(key, str) and safe and _safe_name(key) == safe), name)

    def update(self, *args, **keywords):
        for key, value in dict(*args, **keywords).items():
            self[key] = value

    def __ior__(self, other):
        NormalizedBox.update(self, other)
        return self

    def __reduce__(self):
        return type(self), (dict(self),)

    def setdefault(self, key, default=None):
        if key not in self:
            self[key] = default
        return self[key]

    def copy(self):
        return NormalizedBox(self)

    def merge(self, other):
        """A new box: the other mapping over this one, key by key at any depth. Lists are replaced whole."""
        return NormalizedBox(_merged(self, other))

    def to_dict(self):
        """A copy of plain dicts, at any depth."""
        return {key: _converted(value, NormalizedBox.to_dict) for key, value in dict.items(self)}


class BaseConfig(ABC, Generic[T]):
    """A configuration file that is read when the object is made.

    A subclass says how: `load_config` gets the path, or None for a configuration without a file.
    """

    def __init__(self, file_name=None, file_dir=None, encoding="utf-8"):
        # Spreadsheets begin a file of UTF-8 with a mark, which is no part of its first name.
        self._encoding = "utf-8-sig" if codecs.lookup(encoding).name == "utf-8" else encoding
        self._config_path = resolve_config_path(file_dir, file_name) if file_name else None
        self._data = self.load_config(self._config_path)

    @abstractmethod
    def load_config(self, path) -> T:
        """The data of the file; without a path, what an empty file would give."""

    @property
    def raw_data(self) -> T:
        return self._data

    @raw_data.setter
    def raw_data(self, data: T):
        self._data = data
